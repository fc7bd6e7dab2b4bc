import { MAX_MESSAGE_ASSETS } from "@/domain";
import type { IsCurrent } from "@/lib/generation";
import { withSystemImportRecovery } from "./importLock";
import {
  type ImportErrorCode,
  type ImportOutcome,
  isStored,
  type MediaResolver,
  type PickedMedia,
  refused,
  STALE,
  type StoredOutcome,
  storedBy,
} from "./importOutcome";
import type { ImportStorage } from "./importStore";
import { validateMedia } from "./mediaValidation";
import { type ImportRun, importValidated, type PickerResult, withRecoveringStore } from "./pickerImport";

export type MediaSource = "photos" | "camera";

export interface MediaImportDependencies {
  available(source: MediaSource): boolean;
  cameraPermission(): Promise<{ granted: boolean; canAskAgain: boolean }>;
  /** Answers resolvers, so that only the files which find room are measured. */
  pick(source: MediaSource, several: boolean): Promise<PickerResult<MediaResolver>>;
  /** What a picker answered while the app wasn't running. */
  pending(): Promise<PickerResult<MediaResolver> | { code: string } | null>;
  storage: ImportStorage;
}

const PICKER_CODES = new Map<unknown, ImportErrorCode>([
  ["E_MISSING_PERMISSION", "permission_denied"],
  ["ERR_MISSING_CAMERA_PERMISSION", "permission_denied"],
  ["E_UNAVAILABLE", "unavailable"],
  ["ERR_UNAVAILABLE", "unavailable"],
]);

const isVideo = ({ type, mimeType }: PickedMedia) => type === "video" || mimeType?.startsWith("video/");

async function importOne(
  { onCopying, ...run }: ImportRun,
  resolve: MediaResolver,
  source: MediaSource,
): Promise<{ outcome: ImportOutcome; fileName?: string | null }> {
  if (!run.isCurrent()) return { outcome: STALE };
  // Resolving can take as long as the copy, so the notice comes before it.
  onCopying?.();
  let picked: PickedMedia;
  try {
    picked = await resolve();
  } catch {
    return { outcome: run.isCurrent() ? refused("provider_unavailable") : STALE };
  }
  const file = source === "camera" && isVideo(picked) ? "unsupported_type" : validateMedia(picked);
  const outcome = await importValidated(run, file).finally(() => picked?.release?.());
  return { outcome, fileName: picked?.fileName };
}

/** The first file that isn't stored ends the list. Those before it stay in the store, abandoned. */
async function importList(run: ImportRun, resolvers: readonly MediaResolver[], source: MediaSource) {
  const stored: StoredOutcome[] = [];
  for (const resolve of resolvers) {
    const { outcome, fileName } = await importOne(run, resolve, source);
    if (!isStored(outcome)) {
      const abandoned = [...stored, outcome].flatMap(storedBy);
      const named = outcome.status === "error" && resolvers.length > 1 && fileName ? { fileName } : null;
      return { ...outcome, ...named, ...(abandoned.length > 0 && { abandoned }) };
    }
    stored.push(outcome);
  }
  const last = stored.at(-1);
  if (!last) return refused("invalid_file");
  const status = stored.some((outcome) => outcome.status === "ready") ? "ready" : "duplicate";
  return { ...last, status, candidates: stored.map(({ candidate }) => candidate) } satisfies StoredOutcome;
}

async function importPicked(
  run: ImportRun,
  { canceled, assets }: PickerResult<MediaResolver>,
  source: MediaSource,
  room: number,
): Promise<ImportOutcome> {
  if (canceled) return { status: "canceled" };
  if (!assets) return refused("invalid_file");
  const outcome = await importList(run, assets.slice(0, room), source);
  return isStored(outcome) && assets.length > room ? { ...outcome, leftOut: assets.length - room } : outcome;
}

/** Brings photos and videos into the store. Every way in which that can end is an outcome. */
export function createMediaImportAdapter(device: MediaImportDependencies) {
  const { storage } = device;

  async function pick(source: MediaSource, several: boolean, isCurrent: IsCurrent) {
    try {
      if (source === "camera") {
        const { granted, canAskAgain } = await device.cameraPermission();
        if (!isCurrent()) return STALE;
        if (!granted) return refused(canAskAgain ? "permission_denied" : "permission_blocked");
      }
      return await device.pick(source, several);
    } catch (error) {
      return refused(PICKER_CODES.get((error as { code?: unknown } | null)?.code) ?? "provider_unavailable");
    }
  }

  return {
    /** Call it inside the tap. Of the picked files, the first `room` are imported. */
    async select(
      source: MediaSource,
      isCurrent: IsCurrent,
      onCopying?: () => void,
      room = 1,
    ): Promise<ImportOutcome> {
      if (!isCurrent()) return STALE;
      if (!device.available(source)) return refused("unavailable");
      const run = { storage, isCurrent, onCopying };
      return withRecoveringStore(run, async (recovered) => {
        const result = await pick(source, room > 1, isCurrent);
        if (!isCurrent()) return STALE;
        if ("status" in result) return result;
        if (result.canceled) return { status: "canceled" };
        return (await recovered()) ?? importPicked(run, result, source, Math.max(1, room));
      });
    },

    async importAssets(
      resolvers: readonly MediaResolver[],
      isCurrent: IsCurrent,
      onCopying?: () => void,
    ): Promise<ImportOutcome> {
      if (!isCurrent()) return STALE;
      if (!device.available("photos")) return refused("unavailable");
      if (resolvers.length < 1 || resolvers.length > MAX_MESSAGE_ASSETS) return refused("invalid_file");
      const run = { storage, isCurrent, onCopying };
      return withRecoveringStore(
        run,
        async (recovered) => (await recovered()) ?? importList(run, resolvers, "photos"),
      );
    },

    /** Rejects when the store can't be recovered. */
    async recover(): Promise<{ interrupted: boolean; result?: ImportOutcome }> {
      if (!device.available("photos") && !device.available("camera")) return { interrupted: false };
      return withSystemImportRecovery(async () => {
        const { interrupted } = await storage.recover();
        const pending = await device.pending();
        if (!pending) return { interrupted };
        if ("code" in pending) return { interrupted, result: refused("provider_unavailable") };
        return {
          interrupted,
          result: await importPicked({ storage, isCurrent: () => true }, pending, "photos", 1),
        };
      });
    },
  };
}
