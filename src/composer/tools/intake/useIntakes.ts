import { useLayoutEffect, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import type { ImportCandidate, MediaResolver, StoredOutcome } from "@/media/import/importOutcome";
import { useIntegrationEnabled } from "@/message/integrations";
import { appState } from "@/platform/appState";
import { type NativeSystemCapability, supportsNativeSystemCapability } from "@/platform/build";
import { runAfterInteractions } from "@/platform/idle";
import { whenLoaded } from "@/platform/lazyCode";
import { createIntake, type ImportAdapter } from "./intake";

export interface IntakeInputs {
  /** Names what the imports are for. When it changes, the answer of a running one is dropped. */
  scope: string;
  /** The screen can take attachments now. */
  eligible: boolean;
  onCandidates(outcome: StoredOutcome): Promise<void>;
  /** For files that were stored by an import which then failed, or whose answer came too late. */
  onAbandoned(candidates: ImportCandidate[]): Promise<void>;
}

function useIntake<Adapter extends ImportAdapter>(
  { scope, eligible, onCandidates, onAbandoned }: IntakeInputs,
  available: boolean,
  loadAdapter: () => Promise<Adapter>,
) {
  const receive = useLatestCallback(onCandidates);
  const abandon = useLatestCallback(onAbandoned);
  const [intake] = useState(() =>
    createIntake({ loadAdapter, receive, abandon, defer: runAfterInteractions }),
  );
  useLayoutEffect(() => intake.setEligible(eligible), [intake, eligible]);
  useLayoutEffect(() => intake.enterScope(available), [intake, available, scope]);

  const { running, recovering, feedback, fileName, completed } = useStore(intake.state);
  const shown = useStore(appState) === "active" && eligible;
  return {
    run: intake.run,
    dismiss: intake.dismiss,
    busy: running || recovering,
    feedback: shown ? feedback : null,
    fileName,
    completed: shown ? completed : 0,
  };
}

/** The browser can do it, and the person hasn't switched it off. */
function useSource(capability: NativeSystemCapability, integration: "photos" | "camera" | "files"): boolean {
  const [capable] = useState(
    () => supportsNativeSystemCapability(capability) && supportsNativeSystemCapability("app-files"),
  );
  return useIntegrationEnabled(integration) && capable;
}

export function useMediaSources() {
  return {
    photosAvailable: useSource("photos", "photos"),
    cameraAvailable: useSource("camera-photo", "camera"),
  };
}

const loadMedia = async () => (await whenLoaded(import("@/media/import/systemMedia"))).systemMedia;
const loadDocuments = async () =>
  (await whenLoaded(import("@/media/import/systemDocuments"))).systemDocuments;

/** Photos and videos from the system's picker, its camera and the panels. */
export function useSystemMedia(inputs: IntakeInputs) {
  const { photosAvailable, cameraAvailable } = useMediaSources();
  const { run, ...intake } = useIntake(inputs, photosAvailable || cameraAvailable, loadMedia);
  return {
    ...intake,
    photosAvailable,
    cameraAvailable,
    /** Call it inside the tap. Of several picked files the first `room` are taken. */
    select: (source: "photos" | "camera", room: number) =>
      void run((media, isCurrent, onCopying) => media.select(source, isCurrent, onCopying, room)),
    importAssets: (resolvers: readonly MediaResolver[]) =>
      run((media, isCurrent, onCopying) => media.importAssets(resolvers, isCurrent, onCopying)),
  };
}

/** One document from the system's picker. */
export function useSystemDocuments(inputs: IntakeInputs) {
  const available = useSource("documents", "files");
  const { run, ...intake } = useIntake(inputs, available, loadDocuments);
  return {
    ...intake,
    available,
    /** Call it inside the tap. */
    select: () => void run((documents, isCurrent, onCopying) => documents.select(isCurrent, onCopying)),
  };
}
