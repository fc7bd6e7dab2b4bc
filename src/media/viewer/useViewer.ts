/*
 * Joins the pages, the video, the commands and the closing of a viewer into one object that its
 * parts draw from. The asset of the current page steers the rest: its id selects the sound, and
 * its message decides the menu and toolbar. The stage reports back through the setters it is
 * given, which is how the player and a text export reach the controls.
 */
import { useEffect, useState } from "react";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { useStore } from "@/lib/useStore";
import { presentNoon } from "@/platform/presentDay";
import type { VideoPlayer, VideoSound } from "@/platform/videoPlayer";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { assetUri } from "../files/assetFiles";
import { viewerHeading } from "./bars/viewerHeading";
import type { LoadViewerMessage } from "./host";
import { assetOnScreen } from "./pageSet";
import type { PipItem } from "./pip/pipState";
import { useClosing } from "./useClosing";
import { usePages } from "./usePages";
import { useViewerCommands } from "./useViewerCommands";
import { toggleVideo } from "./video/playback";
import { menuAction } from "./viewerMenu";
import type { ViewerRequest } from "./viewerSession";

const PAGE_KEYS = new Map([
  ["ArrowLeft", -1],
  ["ArrowRight", 1],
]);

/**
 * One constant object, so the effect that applies the sound doesn't run again at every render.
 */
const FULL_SOUND: VideoSound = { muted: false, rate: 1 };

/** The player of the page on screen, and its sound. A rate or muting belongs to the one video it was last set on. */
function useViewerVideo(assetId: string) {
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  const [lastSet, setLastSet] = useState<{ assetId: string; sound: VideoSound } | null>(null);
  // Only the latest setting is remembered. Mute video A and turn to B, and B plays at full sound;
  // back on A it is still muted, unless the sound of B was set in between.
  const sound = lastSet?.assetId === assetId ? lastSet.sound : FULL_SOUND;
  // Runs for a new player as well as for a new sound, so a player made after the choice gets it
  // too.
  useEffect(() => player?.setSound(sound), [player, sound]);
  return { player, setPlayer, sound, setSound: (next: VideoSound) => setLastSet({ assetId, sound: next }) };
}

export interface MediaViewerProps {
  /** Read once: give each request a viewer of its own. */
  request: ViewerRequest;
  /**
   * The pages keep the function from the first render, while the commands take the one of each
   * render.
   */
  loadMessage: LoadViewerMessage;
  onClose: () => void;
  onPip: (item: PipItem) => void;
}

/** The state of an open viewer, as its parts take it. The controls follow the message of the page on screen. */
export function useViewer({ request, loadMessage, onClose, onPip }: MediaViewerProps) {
  const { host, compose } = request;
  const language = useAppLanguage();
  const { strings } = language;
  const noon = useStore(presentNoon);
  const { opacity, closing, close } = useClosing(onClose);
  const dismissProgress = useAnimatedValue(0);
  const { pages, turnTo, dropMessage } = usePages(request, loadMessage);
  const asset = assetOnScreen(pages);
  const { player, setPlayer, sound, setSound } = useViewerVideo(asset.id);
  // The function comes inside an object, because React's setter would call a bare function as an
  // updater.
  const [exporting, setExporting] = useState<{ run(): void } | null>(null);
  const commands = useViewerCommands({
    asset,
    host,
    typedCaption: request.caption,
    loadMessage,
    exportText: exporting?.run ?? null,
    close,
    // `dropMessage` answers true while pages are left; only when the last one is gone does the
    // viewer close.
    onDeleted: (deleted) => dropMessage(deleted) || close(),
  });

  function startPip() {
    const uri = assetUri(asset);
    if (!player || !uri) return;
    // The position is read before the pause and the closing, while the player is still on the
    // page. Without a player or a uri, nothing is handed over and the viewer stays open.
    onPip({ asset, uri, time: player.time(), ...sound });
    player.pause();
    close();
  }

  function takeKey(event: KeyboardEvent) {
    const target = event.target as HTMLElement;
    // Combinations with a modifier are left to the browser, and a viewer that is fading out takes
    // no keys.
    if (closing || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    const step = PAGE_KEYS.get(event.key);
    // Arrows belong to a text field or slider that has the focus, and space to a focused button.
    // At either end nothing turns: on page 0 the left arrow asks for -1, which `turnTo` ignores.
    if (step && !target.matches("input, [role=slider]")) turnTo(pages.index + step);
    else if (event.key === " " && player && !target.matches("button, [role=button]")) toggleVideo(player);
    else return;
    // Reached only for a key that was taken, so that space doesn't scroll as well.
    event.preventDefault();
  }

  return {
    asset,
    /** Its own; the message's text stands beside it. */
    caption: compose ? asset.caption : commands.caption,
    commands,
    opacity,
    closing,
    takeKey,
    topBar: {
      ...viewerHeading(asset, compose, commands.message, language, noon),
      page: pages.index + 1,
      pageCount: pages.assets.length,
      editLabel: asset.kind === "video" ? strings.viewerEditVideo : strings.viewerEdit,
      menu: compose ? [] : commands.menu.map((id) => menuAction(id, strings)),
      // Wrapped so that nothing the bar passes along can reach `close` as its `then`.
      onClose: () => close(),
      onEdit: commands.edit,
      onMenu: commands.choose,
    },
    stage: {
      request,
      pages,
      dismissProgress,
      close,
      onIndex: turnTo,
      onPlayer: setPlayer,
      onExportReady: setExporting,
    },
    video: player && { player, sound, onSound: setSound, onPip: startPip },
  };
}

export type Viewer = ReturnType<typeof useViewer>;
