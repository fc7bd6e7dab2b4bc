import { useEffect } from "react";
import type { Asset } from "@/repositories/client";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { useObjectUrl } from "../../files/useObjectUrl";
import type { LoadViewerMessage } from "../host";
import { useVideoPlayer } from "../video/useVideoPlayer";
import { floatPlayer } from "./pipAttempts";
import type { PipAction, PipItem } from "./pipState";

/** A browser floats only a video that it draws. */
const BARELY_THERE = {
  position: "absolute",
  top: 0,
  left: 0,
  width: 2,
  height: 2,
  opacity: 0.01,
  pointerEvents: "none",
} as const;

/** Whether its message has gone, or no longer holds it, as after an undone cut. One that was moved still does. */
function useHasGone({ id, messageId = "" }: Asset, loadMessage: LoadViewerMessage): boolean {
  const { value: held } = useLiveQuery({
    key: messageId || null,
    read: async () => {
      const message = await loadMessage(messageId);
      return message?.assets.some((asset) => asset.id === id) ?? false;
    },
    rereadOn: ({ type }) => type === "message.deleted" || type === "message.updated",
  });
  return held === false;
}

interface PipPlayerProps {
  item: PipItem;
  loadMessage: LoadViewerMessage;
  dispatch: (action: PipAction) => void;
}

/** The hidden player that carries a video into the floating window. Unlike the viewer's it plays on in the background. */
export function PipPlayer({ item, loadMessage, dispatch }: PipPlayerProps) {
  const gone = useHasGone(item.asset, loadMessage);
  useEffect(() => {
    if (gone) dispatch({ type: "cancel" });
  }, [gone, dispatch]);
  const url = useObjectUrl(item.uri, item.asset.mimeType);
  const [player, attach] = useVideoPlayer(item.asset, url, item.time);
  useEffect(() => {
    if (url === null) dispatch({ type: "failed" });
    if (!player) return;
    player.setSound(item);
    return floatPlayer(player, dispatch);
  }, [url, player, item, dispatch]);
  return (
    <div aria-hidden style={BARELY_THERE} data-testid="pip-host">
      {/* biome-ignore lint/a11y/useMediaCaption: a person's own video has no captions */}
      <video ref={attach} playsInline width={2} height={2} data-testid="pip-host-view" />
    </div>
  );
}
