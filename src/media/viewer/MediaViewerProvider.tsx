/*
 * Owns the session through which attachments are opened, and hands its controls down by context. A
 * request, or an asset in picture-in-picture, mounts the lazily loaded surfaces beside the
 * children; with neither, they aren't rendered at all.
 */
import { type ReactNode, useState } from "react";
import { type LazyComponent, LazyView, lazyComponent } from "@/design/LazyView";
import { useStore } from "@/lib/useStore";
import { DocumentExcerptsContext, type DocumentExcerptsProps } from "../documents/excerptsContext";
import { MediaViewerContext, PipActiveContext } from "./contexts";
import type { LoadViewerMessage } from "./host";
import { pipAssetId } from "./pip/pipState";
import { createViewerSession } from "./viewerSession";

/**
 * The import sits inside a function, so the viewer's code stays out of the bundle that loads this
 * provider.
 */
export const viewerSurfaces = lazyComponent(() =>
  import("./ViewerSurfaces").then((code) => code.ViewerSurfaces),
);

interface MediaViewerProviderProps {
  loadMessage: LoadViewerMessage;
  /** What selects, highlights and quotes a document's text. */
  excerpts: LazyComponent<DocumentExcerptsProps>;
  children: ReactNode;
}

/** Lets everything below it open attachments. The viewer's code loads with the first of them. */
export function MediaViewerProvider({ loadMessage, excerpts, children }: MediaViewerProviderProps) {
  // Passed uncalled, so React creates one session at the first render and keeps it for the
  // provider's life.
  const [session] = useState(createViewerSession);
  // Counts apart from the request: the surfaces stay mounted after the request is gone, as long as
  // an asset floats.
  const floating = useStore(session.pip, pipAssetId);
  const open = useStore(session.request, (request) => request !== null);
  return (
    <MediaViewerContext value={session.controls}>
      <PipActiveContext value={floating}>
        {children}
        {(open || floating !== null) && (
          <DocumentExcerptsContext value={excerpts}>
            <LazyView
              of={viewerSurfaces}
              onMissing={session.close}
              session={session}
              loadMessage={loadMessage}
            />
          </DocumentExcerptsContext>
        )}
      </PipActiveContext>
    </MediaViewerContext>
  );
}
