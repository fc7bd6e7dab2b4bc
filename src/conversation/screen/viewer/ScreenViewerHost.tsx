import { useEffect, useEffectEvent } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useMediaViewer } from "@/media/viewer/contexts";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { timelineIsActive } from "../presentation";
import type { ScreenProps } from "../useConversationScreen";
import { createViewerHost, type ViewerScreen } from "./viewerHost";

/** Offers the screen's operations to the viewer. It draws nothing. */
export function ScreenViewerHost({ screen }: ScreenProps) {
  const { conversationId, canModify } = screen;
  // The info pages can't open under a focus.
  const { enabled: opensGallery } = screen.info;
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
      keepSideText: session.keepSideText,
    }),
  );
  useEffect(() => {
    const host = createViewerHost(db, conversationId, canModify, read);
    viewer?.registerHost(opensGallery ? host : { ...host, openGallery: undefined });
    return () => viewer?.registerHost(null);
  }, [viewer, db, conversationId, canModify, opensGallery, read]);

  /** Opens the field of a half-written caption, unless that was saved or changed since, or its photo is gone. */
  const resumeCaption = useEffectEvent(async () => {
    await session.ready();
    const typed = session.sideText();
    if (typed?.kind !== "caption") return;
    const message = await db.messages.getMessage(typed.messageId);
    const assets = (message?.deletedAt === null && message.assets) || [];
    const asset = assets.find(({ id }) => id === typed.assetId);
    if (asset && (asset.caption ?? "") === typed.storedText)
      viewer?.open(assets, asset.id, typed.messageId, { caption: typed.text });
    else session.keepSideText(null);
  });
  useEffect(() => {
    // Where the message can't be read, the words wait for the next visit.
    if (canModify) resumeCaption().catch(() => {});
  }, [canModify]);
  return null;
}
