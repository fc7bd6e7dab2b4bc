import { useEffect } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { usePendingEdit } from "@/media/tray/attachmentTray";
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
function useIsEditing({ conversationId, editBubble, selection, actions, edits }: ScreenProps["screen"]) {
  const photo = usePendingEdit(conversationId);
  const choice = useStore(edits.choice);
  return editBubble || selection.sheetOpen || Boolean(actions.excerpts.selecting ?? photo ?? choice);
}

/** Offers the screen's operations to the viewer. It draws nothing. */
export function ScreenViewerHost({ screen }: ScreenProps) {
  const { conversationId, canModify } = screen;
  // The info pages can't open under a focus.
  const { enabled: opensGallery } = screen.info;
  const canChange = !useIsEditing(screen) && canModify;
  const db = useDatabase();
  const session = useComposerDraftStore().session(conversationId);
  const viewer = useMediaViewer();
  const read = useLatestCallback(
    (): ViewerScreen => ({
      actions: timelineIsActive(screen.presentation) ? screen.actions.host : screen.actions.focusHost,
      pickBackground: screen.backdrop.setBackgroundPick,
      edits: screen.edits,
      info: screen.info,
      navigateTo: screen.targets.navigateTo,
      session,
    }),
  );
  useEffect(() => {
    const host = createViewerHost(db, conversationId, canChange, read);
    viewer?.registerHost(opensGallery ? host : { ...host, openGallery: undefined });
    return () => viewer?.registerHost(null);
  }, [viewer, db, conversationId, canChange, opensGallery, read]);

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
        viewer?.open(assets, assetId, messageId, { caption: text });
      };
    },
  });
  return null;
}
