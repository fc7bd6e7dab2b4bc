import { useEffect, useState } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { together } from "@/lib/listen";
import { attachmentLabel } from "@/message/attachmentFacts";
import { appState } from "@/platform/appState";
import type { VideoPlayer } from "@/platform/videoPlayer";
import type { Asset } from "@/repositories/client";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { viewerTexts } from "@/strings/web/viewer";
import { assetUri } from "../../files/assetFiles";
import { useObjectUrl } from "../../files/useObjectUrl";
import { PageNotice } from "../PageNotice";
import { useVideoState } from "./playback";
import { useVideoPlayer } from "./useVideoPlayer";
import styles from "./video.module.css";
import { hasStartedVideo, markVideoStarted } from "./videoMemory";

interface VideoPageProps {
  asset: Asset;
  /** The attachments of its message. */
  among?: readonly Asset[];
  /** This is the page on screen. */
  active: boolean;
  /** In seconds. Above 0 it also makes the video play. */
  startAt: number;
  /** Is given the player while the page is on screen. */
  onPlayer: (player: VideoPlayer | null) => void;
  /** Overrules when it plays by itself. Read once. */
  autoplay?: boolean;
  onTap?: () => void;
}

/** A video plays by itself the first time it is shown; later it waits where it was left. */
export function VideoPage({
  asset,
  among,
  active,
  startAt,
  onPlayer,
  autoplay: wanted,
  onTap,
}: VideoPageProps) {
  const { strings } = useAppLanguage();
  const { cannotDecode } = useWebTexts(viewerTexts);
  const { storageKey } = asset;
  const url = useObjectUrl(assetUri(asset), asset.mimeType);
  const [player, attach] = useVideoPlayer(asset, url, startAt);
  const [autoplay] = useState(() => wanted ?? (startAt > 0 || !hasStartedVideo(storageKey)));
  const [failed, setFailed] = useState(false);
  const soundOnly = useVideoState(player, (state) => state.soundOnly);

  useEffect(() => {
    if (!player || !active) return;
    onPlayer(player);
    if (autoplay) {
      markVideoStarted(storageKey);
      player.play();
    }
    const stopWatching = appState.subscribe(() => {
      if (appState.getSnapshot() !== "active") player.pause();
    });
    return together(stopWatching, player.pause, () => onPlayer(null));
  }, [player, active, autoplay, storageKey, onPlayer]);

  if (url === null) return <PageNotice text={strings.attachmentUnavailable} />;
  if (failed) return <PageNotice text={cannotDecode} />;
  if (url === undefined) {
    return (
      <ActivityIndicator
        label={strings.videoPreparing}
        color="var(--color-textSecondary)"
        testID="video-preparing"
      />
    );
  }
  return (
    // biome-ignore lint/a11y: a tap on the picture is never the only way to an action
    <div className={styles.surface} data-testid="video-surface" onClick={onTap}>
      {/* biome-ignore lint/a11y/useMediaCaption: a person's own video has no captions */}
      <video
        ref={attach}
        className={styles.picture}
        playsInline
        disablePictureInPicture
        preload={active ? "auto" : "metadata"}
        aria-label={attachmentLabel({ ...asset, caption: undefined }, strings, among)}
        data-testid="video-view"
        onError={() => setFailed(true)}
      />
      {soundOnly && (
        <div className={styles.notice}>
          <PageNotice text={cannotDecode} />
        </div>
      )}
    </div>
  );
}
