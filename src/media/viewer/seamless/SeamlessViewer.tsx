/*
 * Draws the viewer from the state that `useViewer` gives: a top bar, the framed page, the
 * message's text and a bottom bar. A tap on the page and the playing state of its video both drive
 * one `hidden` flag, which the two bars share. Where the host can save an edited image, the edit
 * button opens a stage beside the viewer's layer instead of closing the viewer. Text typed there
 * is kept here, so that it is still there when the stage opens again.
 */
import { type ReactNode, useState } from "react";
import { css } from "@/design/css";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useOnChange } from "@/lib/useOnChange";
import type { Asset } from "@/repositories/client";
import { ViewerToolbar } from "../bars/ViewerToolbar";
import { ViewerTopBar } from "../bars/ViewerTopBar";
import viewerStyles from "../MediaViewer.module.css";
import { CaptionOverlay } from "../overlays/CaptionOverlay";
import { type MediaViewerProps, useViewer } from "../useViewer";
import { ViewerLayer } from "../ViewerLayer";
import { ViewerStage } from "../ViewerStage";
import { toggleVideo, useVideoState } from "../video/playback";
import { VideoRow, VideoTransport } from "../video/VideoControls";
import { SentPhotoStage } from "./SentPhotoStage";
import styles from "./seamless.module.css";

/**
 * A file fills the page unframed. Anything else gets a card in its own proportions: 1600 by 900
 * gives a shape of about 1.78, and a missing or zero side gives a square instead of a division by
 * zero.
 */
function asCard({ kind, width, height }: Asset, page: ReactNode): ReactNode {
  if (kind === "file") return page;
  return (
    <div className={styles.room}>
      <div className={styles.card} style={css({ "--shape": width && height ? width / height : 1 })}>
        {page}
      </div>
    </div>
  );
}

/** The viewer that goes with the media stage: cards, bars that give way, and a photo edited in place. */
export function SeamlessViewer(props: MediaViewerProps) {
  const { host } = props.request;
  const viewer = useViewer(props);
  const { asset, caption, commands, topBar, video } = viewer;
  const { message } = commands;
  const [staged, setStaged] = useState(false);
  // Keyed by message id, so words typed for one message never turn up under another. It lasts as
  // long as this viewer is mounted.
  const [typed, setTyped] = useState<Record<string, string>>({});
  const [hidden, setHidden] = useState(false);
  const playing = useVideoState(video?.player ?? null, (state) => state.playing);
  // Starting a video hides the bars and pausing brings them back. A tap may overrule that, until
  // playing changes the next time.
  useOnChange(playing, () => setHidden(playing));
  const toggleBars = useLatestCallback(() => setHidden(!hidden));

  // Undefined and not false, because React would write `data-hidden="false"`, which a selector for
  // the bare attribute still matches. A tap on a file may flip `hidden`, but its bars stay.
  const bar = { className: styles.bar, "data-hidden": (hidden && asset.kind !== "file") || undefined };
  // `topBar.onEdit` is required too, so the rule of who may edit stays in one place, with the
  // commands. When any of the three is missing, the button keeps `topBar.onEdit`, which closes the
  // viewer and then opens the host's editor.
  const editsHere = asset.kind === "image" && topBar.onEdit && host?.saveEditedImage;
  return (
    <>
      <ViewerLayer viewer={viewer}>
        <div {...bar}>
          <ViewerTopBar {...topBar} onEdit={editsHere ? () => setStaged(true) : topBar.onEdit} />
        </div>
        <div className={styles.pages}>
          <ViewerStage {...viewer.stage} frame={asCard} onTap={toggleBars}>
            {video && !playing && <VideoTransport onPlay={() => toggleVideo(video.player)} />}
          </ViewerStage>
        </div>
        {message && asset.kind !== "file" && (
          <div className={styles.bubble}>
            <CaptionOverlay key={message.id} caption={caption} text={message.text} />
          </div>
        )}
        <div {...bar}>
          <div className={viewerStyles.bottomBar}>
            {video && (
              <div className={styles.videoRow}>
                <VideoRow {...video} />
              </div>
            )}
            <ViewerToolbar {...commands.toolbar} />
          </div>
        </div>
      </ViewerLayer>
      {staged && host && (
        <SentPhotoStage
          {...{ asset, message, host }}
          typed={message ? typed[message.id] : undefined}
          onType={(text) => message && setTyped({ ...typed, [message.id]: text })}
          onEnd={() => setStaged(false)}
          closeViewer={viewer.stage.close}
        />
      )}
    </>
  );
}
