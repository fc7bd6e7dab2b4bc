/*
 * Draws one page of the stage as it will look when finished. A picture is shown through its edits
 * with strokes and texts on top. A video page sits inside the same kind of frame, reports its
 * player upward through `onPlayer` and gets it back as a prop. With that player the card keeps
 * playback inside the trim and applies the mute.
 */
import { useEffect } from "react";
import { radius } from "@/design/theme/tokens";
import type { VideoPlayer } from "@/platform/videoPlayer";
import type { Size } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";
import { VideoTransport } from "../../viewer/video/VideoControls";
import { VideoPage } from "../../viewer/video/VideoPage";
import { EditedFrame, EditedImage } from "../EditedFrame";
import { NoteLine } from "../EditorLayer";
import { sourceSize, usePictureUrl } from "../picture/usePictureUrl";
import { previewStartMs } from "../video/trimRange";
import { useRangeEnd } from "../video/useRangeEnd";
import styles from "./stage.module.css";
import type { StageItem } from "./stageItems";
import { TextsLayer } from "./TextsLayer";

/**
 * For a video whose width or height isn't known. `sourceSize` would put 1 for the missing side,
 * and a height of 1080 alone would give a 1×1080 sliver.
 */
const UNKNOWN_SHAPE = { width: 16, height: 9 };

interface CardProps {
  asset: AttachmentTrayItem;
  item: StageItem;
  box: Size;
}

export function PictureStageCard({ asset, item: { edits, strokes, texts }, box }: CardProps) {
  const { strings } = useAppLanguage();
  const url = usePictureUrl(asset);
  // Undefined means the lookup is still running and draws nothing. Only null brings up the note.
  if (!url) return url === null && <NoteLine text={strings.attachmentUnavailable} />;
  return (
    <EditedImage
      {...{ url, edits, strokes, box }}
      source={sourceSize(asset)}
      radius={radius.control}
      testID="stage-card"
    >
      {(size) => <TextsLayer texts={texts} size={size} />}
    </EditedImage>
  );
}

interface VideoCardProps extends CardProps {
  active: boolean;
  /** Only the active card has one. */
  player: VideoPlayer | null;
  /**
   * What is passed here is kept by the stage and comes back as `player` while the card is active.
   */
  onPlayer: (player: VideoPlayer | null) => void;
}

/** The video as it is going to be: through its edits, only the kept part, silent when muted. */
export function VideoStageCard({ asset, item, box, active, player, onPlayer }: VideoCardProps) {
  const { edits, strokes, texts, trim, muted } = item;
  // The callback goes back to the start of the kept part. Trims are in milliseconds and the player
  // in seconds, so a start of 2500 seeks to 2.5, and no trim seeks to 0.
  const playing = useRangeEnd(player, trim, () => player?.seek((trim?.startMs ?? 0) / 1000));
  // Runs again for a new player as well as for a changed mute, so a player that arrives later is
  // also silenced.
  useEffect(() => player?.setSound({ muted, rate: 1 }), [player, muted]);

  function play() {
    // The player's time is turned into milliseconds for `previewStartMs` and the answer back into
    // seconds. The seek comes before `play`, so playback begins at the chosen spot. Without a trim
    // it goes on from where it stands.
    if (trim) player?.seek(previewStartMs(trim, player.time() * 1000) / 1000);
    player?.play();
  }

  // The caption is taken off the copy given to the page, as the stage has its own field for it.
  const page = (
    <div className={styles.video}>
      <VideoPage
        asset={{ ...asset, caption: undefined }}
        active={active}
        startAt={0}
        autoplay={false}
        onPlayer={onPlayer}
      />
    </div>
  );
  return (
    <EditedFrame
      {...{ edits, strokes, box }}
      source={asset.width && asset.height ? sourceSize(asset) : UNKNOWN_SHAPE}
      radius={radius.control}
      content={page}
      testID="stage-video-card"
    >
      {(size) => (
        <div className={styles.transport}>
          <TextsLayer texts={texts} size={size} />
          {player && !playing && <VideoTransport onPlay={play} />}
          {playing && <PauseSurface onPause={() => player?.pause()} />}
        </div>
      )}
    </EditedFrame>
  );
}

/**
 * Takes the place of the play control while the video runs. It has no content, so the label is all
 * a screen reader has to go by.
 */
function PauseSurface({ onPause }: { onPause: () => void }) {
  const { strings } = useAppLanguage();
  return <button type="button" className={styles.pause} aria-label={strings.videoPause} onClick={onPause} />;
}
