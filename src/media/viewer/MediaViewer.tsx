/*
 * Lays out the full-screen viewer and keeps no state of its own. useViewer turns the props into
 * one object, and each bar, the stage and the overlays get their share of it. While composing, the
 * toolbar is left out.
 */
import { MediaStrip } from "./bars/MediaStrip";
import { ViewerToolbar } from "./bars/ViewerToolbar";
import { ViewerTopBar } from "./bars/ViewerTopBar";
import styles from "./MediaViewer.module.css";
import { CaptionOverlay } from "./overlays/CaptionOverlay";
import { type MediaViewerProps, useViewer } from "./useViewer";
import { ViewerLayer } from "./ViewerLayer";
import { ViewerStage } from "./ViewerStage";
import { VideoControls } from "./video/VideoControls";

/** Attachments over the whole screen, one page each. */
export function MediaViewer(props: MediaViewerProps) {
  const viewer = useViewer(props);
  const { asset, caption, commands, stage, video } = viewer;
  // Can be missing, hence the optional reads below. Its id is the caption overlay's key: another
  // message mounts a fresh overlay, while photos of the same message share one.
  const { message } = commands;
  const { pages } = stage;
  return (
    <ViewerLayer viewer={viewer}>
      <ViewerTopBar {...viewer.topBar} />
      <ViewerStage {...stage}>
        {video && <VideoControls {...video} />}
        {asset.kind !== "file" && <CaptionOverlay key={message?.id} caption={caption} text={message?.text} />}
      </ViewerStage>
      <div className={styles.bottomBar}>
        {pages.strip && <MediaStrip assets={pages.assets} index={pages.index} onSelect={stage.onIndex} />}
        {!props.request.compose && <ViewerToolbar {...commands.toolbar} />}
      </div>
    </ViewerLayer>
  );
}
