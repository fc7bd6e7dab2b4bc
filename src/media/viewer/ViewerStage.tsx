/*
 * Gives each attachment the page that suits its kind, a document page, a zoomable picture or a
 * video, and lays them out in a `Pager`. The pages report through the callbacks in the props.
 * Photos also write to a small zoom store, which the pager can ask through `canPage` whether a
 * page may turn. An optional `frame` is put around the finished page, and `children` go to the
 * pager as its overlay.
 */
import { type ReactNode, useState } from "react";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { createStore } from "@/lib/store";
import type { VideoPlayer } from "@/platform/videoPlayer";
import type { Asset } from "@/repositories/client";
import { createDocumentPlaces } from "../documents/documentPlace";
import { FilePage } from "../documents/FilePage";
import { shareAsset } from "./assetHandOver";
import { ZoomableImage, type ZoomReports } from "./image/ZoomableImage";
import styles from "./MediaViewer.module.css";
import { Pager } from "./Pager";
import type { PageSet } from "./pageSet";
import type { CloseViewer } from "./useClosing";
import { VideoPage } from "./video/VideoPage";
import type { ViewerRequest } from "./viewerSession";

/** The functions and `dismissProgress` must keep their identity. */
interface ViewerStageProps {
  request: ViewerRequest;
  pages: PageSet;
  dismissProgress: AnimatedValue;
  close: CloseViewer;
  onIndex: (index: number) => void;
  onPlayer: (player: VideoPlayer | null) => void;
  onExportReady: (exporting: { run(): void } | null) => void;
  /** Called for a single tap on a photo or video. */
  onTap?: () => void;
  /** Puts something around each page. */
  frame?: (asset: Asset, page: ReactNode) => ReactNode;
  /** What lies over the pages. */
  children: ReactNode;
}

/**
 * The zoomed state lives in a store instead of React state, so a change in the middle of a pinch
 * draws nothing here. `canPage` reads it at the moment of the call: false while a photo is zoomed.
 */
function connectZoom(dismissProgress: AnimatedValue, close: CloseViewer, onTap: (() => void) | undefined) {
  const zoomed = createStore(false);
  const reports: ZoomReports = {
    onZoomedChange: zoomed.set,
    onDismissProgress: dismissProgress.set,
    onDismiss: () => close(),
    onTap,
  };
  return { reports, canPage: () => !zoomed.getSnapshot() };
}

/** The room between the bars, with a page for each attachment. */
export function ViewerStage(props: ViewerStageProps) {
  const { request, pages, dismissProgress, close, onIndex, onPlayer, onExportReady, frame, children } = props;
  // Built once, at the first draw, so that `reports` keeps its identity. A different `close`,
  // `dismissProgress` or `onTap` passed later wouldn't reach the photos.
  const [zoom] = useState(() => connectZoom(dismissProgress, close, props.onTap));
  const [placeOf] = useState(createDocumentPlaces);

  function page(asset: Asset, active: boolean) {
    if (asset.kind === "file") {
      return (
        <FilePage
          asset={asset}
          active={active}
          place={placeOf(asset.id)}
          onOpenIn={() => void shareAsset(asset)}
          onLeave={close}
          onExportReady={onExportReady}
        />
      );
    }
    const among = pages.assets.filter(({ messageId }) => messageId === asset.messageId);
    // Whatever is neither a file nor a video is drawn as a picture.
    if (asset.kind !== "video") {
      return <ZoomableImage asset={asset} among={among} active={active} reports={zoom.reports} />;
    }
    // Only the video that was asked for resumes. With `resumeAt` 12 its page starts at 12, and its
    // neighbours start at 0.
    const startAt = asset.id === request.assetId ? (request.resumeAt ?? 0) : 0;
    return (
      <VideoPage
        asset={asset}
        among={among}
        active={active}
        startAt={startAt}
        onPlayer={onPlayer}
        onTap={props.onTap}
      />
    );
  }

  return (
    <div className={styles.stage}>
      <Pager
        assets={pages.assets}
        index={pages.index}
        canPage={zoom.canPage}
        onIndex={onIndex}
        overlay={children}
      >
        {frame ? (asset, active) => frame(asset, page(asset, active)) : page}
      </Pager>
    </div>
  );
}
