/*
 * Gives a conversation's route its media viewer, which loads messages from the current database.
 */
import type { ReactNode } from "react";
import { lazyComponent } from "@/design/LazyView";
import { MediaViewerProvider } from "@/media/viewer/MediaViewerProvider";
import { useDatabase } from "@/shell/DatabaseProvider";
import { loadViewerMessage } from "./viewerHost";

/**
 * Defined outside the component to keep one identity; a new component type at each render would
 * make React mount the excerpts afresh.
 */
const excerpts = lazyComponent(() =>
  import("../../operations/excerpts/DocumentExcerpts").then((code) => code.DocumentExcerpts),
);

/** The viewer of a conversation's route. A floating video ends with it. */
export function ConversationViewer({ children }: { children: ReactNode }) {
  const db = useDatabase();
  return (
    <MediaViewerProvider loadMessage={(id) => loadViewerMessage(db, id)} excerpts={excerpts}>
      {children}
    </MediaViewerProvider>
  );
}
