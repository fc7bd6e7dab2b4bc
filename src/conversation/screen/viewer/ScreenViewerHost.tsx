import { useEffect } from "react";
import type { ComposerSession } from "@/drafts/types";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { useMediaViewer } from "@/media/viewer/contexts";
import { viewerSurfaces } from "@/media/viewer/MediaViewerProvider";
import { markVideoStarted } from "@/media/viewer/video/videoMemory";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { timelineIsActive } from "../presentation";
import type { ScreenProps } from "../useConversationScreen";
import { useWaitingText } from "../useWaitingText";
import { createViewerHost, type ViewerScreen } from "./viewerHost";

/**
 * Whether words about some message are half written. A floating video can bring the viewer back over them, and of two
 * texts that are written about one message, the one that is saved last replaces the other.
 */
function isEditing(screen: ScreenProps["screen"], session: ComposerSession): boolean {
  return (
    session.getSnapshot().mode === "edit" ||
    // What is being taken down is done.
    screen.selection.sheet?.closing === false ||
    screen.edits.choice.getSnapshot()?.done === false ||
    screen.edits.trim.getSnapshot() !== null ||
    screen.actions.excerpts.selecting !== null ||
    attachmentTray.pendingEdit(screen.conversationId) !== null
  );
}

/** Offers the screen's operations to the viewer. It draws nothing. */
export function ScreenViewerHost({ screen }: ScreenProps) {
  const { conversationId, canModify } = screen;
  // The info pages can't open under a focus.
  const { enabled: opensGallery, closeThen, openGallery } = screen.info;
  const { close: closeOriginals } = screen.provenance;
  const db = useDatabase();
  const session = useComposerDraftStore().session(conversationId);
  const viewer = useMediaViewer();
  const read = useLatestCallback(
    (): ViewerScreen => ({
      actions: timelineIsActive(screen.presentation) ? screen.actions.host : screen.actions.focusHost,
      pickBackground: screen.backdrop.setBackgroundPick,
      isEditing: isEditing(screen, session),
      edits: screen.edits,
      // What is asked for would open beneath the sheet with a combined message's originals.
      info: {
        closeThen(action) {
          closeOriginals();
          closeThen(action);
        },
        openGallery() {
          closeOriginals();
          openGallery();
        },
      },
      // It closes them by itself, unless it leads to one of them.
      openMessage: (messageId) => closeThen(() => screen.targets.navigateTo(messageId)),
      session,
    }),
  );
  useEffect(() => {
    const host = createViewerHost(db, conversationId, canModify, read);
    viewer?.registerHost(opensGallery ? host : { ...host, openGallery: undefined });
    return () => viewer?.registerHost(null);
  }, [viewer, db, conversationId, canModify, opensGallery, read]);

  useWaitingText({
    session,
    kind: "caption",
    canModify,
    presentation: screen.presentation,
    async prepare({ messageId, assetId, storedText, text }) {
      const [message] = await Promise.all([db.messages.getMessage(messageId), viewerSurfaces.load()]);
      const assets = (message?.deletedAt === null && message.assets) || [];
      const asset = assets.find(({ id }) => id === assetId);
      // Once its photo has gone, the next start puts the words into the composer.
      if (!asset) return null;
      // It was saved or changed since.
      if ((asset.caption ?? "") !== storedText) return () => session.keepSideText(null);
      return () => {
        markVideoStarted(asset.storageKey);
        viewer?.open(assets, assetId, { caption: text });
      };
    },
  });
  return null;
}
