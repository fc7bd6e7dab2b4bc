import { type MouseEvent, useState } from "react";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { BannerHost } from "@/design/banner/BannerHost";
import { Layer } from "@/design/layers/Layer";
import { useStatusBarColor } from "@/design/theme/statusBar";
import { useTheme } from "@/design/theme/useTheme";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { assetUri } from "../files/assetFiles";
import { MediaStrip } from "./bars/MediaStrip";
import { ViewerToolbar } from "./bars/ViewerToolbar";
import { ViewerTopBar } from "./bars/ViewerTopBar";
import { viewerHeading } from "./bars/viewerHeading";
import { type LoadViewerMessage, messageOfAsset } from "./host";
import styles from "./MediaViewer.module.css";
import { CaptionOverlay } from "./overlays/CaptionOverlay";
import { MessageTaskView } from "./overlays/MessageTaskView";
import { assetOnScreen } from "./pageSet";
import type { PipItem } from "./pip/pipState";
import { useClosing } from "./useClosing";
import { usePages } from "./usePages";
import { useViewerCommands } from "./useViewerCommands";
import { ViewerStage } from "./ViewerStage";
import { toggleVideo } from "./video/playback";
import { useViewerVideo } from "./video/useViewerVideo";
import { VideoControls } from "./video/VideoControls";
import { menuAction } from "./viewerMenu";
import type { ViewerRequest } from "./viewerSession";

/** How much of the backdrop a full drag towards closing takes away. */
const DISMISS_FADE = 0.6;
const PAGE_KEYS = new Map([
  ["ArrowLeft", -1],
  ["ArrowRight", 1],
]);

/** A button that kept the focus of a tap would take Space away from the video. */
function leaveFocus(event: MouseEvent): void {
  if ((event.target as Element).closest("button")) event.preventDefault();
}

interface MediaViewerProps {
  /** Read once: give each request a viewer of its own. */
  request: ViewerRequest;
  loadMessage: LoadViewerMessage;
  onClose: () => void;
  onPip: (item: PipItem) => void;
}

/** Attachments over the whole screen, one page each. Its controls follow the message of the page on screen. */
export function MediaViewer({ request, loadMessage, onClose, onPip }: MediaViewerProps) {
  const { host, compose } = request;
  const language = useAppLanguage();
  const { strings } = language;
  const { opacity, closing, close } = useClosing(onClose);
  useStatusBarColor(useTheme().colors.viewerBar);
  const dismissProgress = useAnimatedValue(0);
  const { pages, turnTo, dropMessage } = usePages(request);
  const asset = assetOnScreen(pages);
  const messageId = messageOfAsset(pages.owner, asset.id);
  const { player, setPlayer, sound, setSound } = useViewerVideo(asset.id);
  const [exporting, setExporting] = useState<{ run(): void } | null>(null);
  const commands = useViewerCommands({
    asset,
    messageId,
    host,
    loadMessage,
    exportText: exporting?.run ?? null,
    close,
    onDeleted: (deleted) => dropMessage(deleted) || close(),
  });
  const { message, task, endTask } = commands;

  function startPip() {
    const uri = assetUri(asset);
    if (!player || !uri) return;
    onPip({ asset, uri, owner: messageId, time: player.time(), ...sound });
    player.pause();
    close();
  }

  function takeKey(event: KeyboardEvent) {
    const target = event.target as HTMLElement;
    if (closing || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    const step = PAGE_KEYS.get(event.key);
    if (step && !target.matches("input, [role=slider]")) turnTo(pages.index + step);
    else if (event.key === " " && player && !target.matches("button, [role=button]")) toggleVideo(player);
    else return;
    event.preventDefault();
  }

  const heading = viewerHeading(asset, compose, message, language);
  return (
    <Layer
      modal
      aria-label={compose ? strings.previewTitle : strings.viewerMedia}
      testID="media-viewer"
      onBack={task ? endTask : () => close()}
      onKey={takeKey}
    >
      <div
        ref={animatedStyle([opacity], () => ({ opacity: opacity.get() }))}
        className={styles.viewer}
        data-closing={closing || undefined}
        onMouseDownCapture={leaveFocus}
      >
        <div
          ref={animatedStyle([dismissProgress], () => ({
            opacity: 1 - DISMISS_FADE * dismissProgress.get(),
          }))}
          className={styles.backdrop}
        />
        <ViewerTopBar
          {...heading}
          page={pages.index + 1}
          pageCount={pages.assets.length}
          editLabel={asset.kind === "video" ? strings.viewerEditVideo : strings.viewerEdit}
          menu={compose ? [] : commands.menu.map((id) => menuAction(id, strings))}
          onClose={() => close()}
          onEdit={commands.edit}
          onMenu={commands.choose}
        />
        <ViewerStage
          request={request}
          pages={pages}
          dismissProgress={dismissProgress}
          close={close}
          onIndex={turnTo}
          onPlayer={setPlayer}
          onExportReady={setExporting}
        >
          {player && <VideoControls player={player} sound={sound} onSound={setSound} onPip={startPip} />}
          {message && asset.kind !== "file" && <CaptionOverlay key={message.id} text={message.text} />}
        </ViewerStage>
        <div className={styles.bottomBar}>
          {pages.strip && <MediaStrip assets={pages.assets} index={pages.index} onSelect={turnTo} />}
          {!compose && <ViewerToolbar {...commands.toolbar} />}
        </div>
      </div>
      <BannerHost />
      {task && <MessageTaskView task={task} onEnd={endTask} />}
    </Layer>
  );
}
