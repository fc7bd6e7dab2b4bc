/*
 * Shows the media of a message one page at a time and collects the changes to each in a map keyed
 * by asset id. Tools, trim strip and modes act on the asset in view, and what they change goes
 * through `patch` into that map, from which the cards are drawn. The active video card lends its
 * player to the stage, which pauses it before a mode opens or the work starts. Finishing hands
 * assets and map to `finishStage`, and the owner is told only after that has succeeded.
 */
import { useEffect, useState } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { feelSend } from "@/design/haptics";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useBackHandler } from "@/design/useBackHandler";
import { diagnostics } from "@/diagnostics/diagnostics";
import { clamp } from "@/lib/clamp";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachmentLabel } from "@/message/attachmentFacts";
import type { VideoPlayer } from "@/platform/videoPlayer";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConfirmCard } from "@/surfaces/confirm/ConfirmCard";
import { useVideoPoster } from "../../files/videoPosters";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";
import { Pager } from "../../viewer/Pager";
import { useClosing } from "../../viewer/useClosing";
import { CaptionField } from "../CaptionField";
import { FailureLine, FullScreenColumn, PictureArea } from "../EditorLayer";
import editorStyles from "../editor.module.css";
import { CancelButton, DoneButton } from "../editorButtons";
import { CropMode } from "../picture/CropMode";
import { DrawMode } from "../picture/DrawMode";
import { sourceSize, usePictureUrl } from "../picture/usePictureUrl";
import { TrimProgress } from "../video/TrimProgress";
import { cancelVideoTrim, wasCanceled } from "../video/videoEdit";
import { exportsVideos, finishStage, type StageOwner } from "./finishStage";
import { PictureStageCard, VideoStageCard } from "./StageCard";
import styles from "./stage.module.css";
import {
  changedAssets,
  infoChipText,
  itemOf,
  patchItem,
  type StageItem,
  type StageItems,
  turnedOnce,
  withEdits,
} from "./stageItems";
import { TextMode } from "./TextMode";
import { type ToolKey, ToolRow } from "./ToolRow";
import { TrimStrip } from "./TrimStrip";

const MARGIN = { width: 2 * spacing.lg, height: spacing.sm };

interface MediaStageProps extends StageOwner {
  /** With their captions as they are now. */
  assets: readonly [AttachmentTrayItem, ...AttachmentTrayItem[]];
  /**
   * Read on the first render only. Changing it later doesn't turn the page.
   */
  initialIndex?: number;
  /** "compose" reviews before sending; "edit" has one sent photo, and no Send. */
  mode: "compose" | "edit";
  /**
   * Captions are not part of the stage's own map: the text goes to the owner and returns in
   * `assets`.
   */
  onCaptionChange: (assetId: string, text: string) => void;
  onCancel: () => void;
  /** Every new file has been handed over. The owner closes the stage. */
  onFinish: (kind: "send" | "done") => void;
}

/**
 * The badge appears from two items on. It is hidden from screen readers, which get the button's
 * label and hint instead.
 */
function SendButton({ count, busy, onPress }: { count: number; busy: boolean; onPress: () => void }) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.send}>
      <NativeGlassButton
        symbol="send"
        size="composer"
        appearance="filled"
        label={strings.sendMessage}
        hint={strings.sendHint}
        busy={busy}
        disabled={busy}
        testID="stage-send"
        onPress={onPress}
      />
      {count > 1 && (
        <Text
          aria-hidden
          variant="caption"
          color="background"
          align="center"
          cap={1}
          className={styles.badge}
        >
          {count}
        </Text>
      )}
    </div>
  );
}

/** Pages through the media of a message, with tools and a caption for each, and makes the new files at the end. */
export function MediaStage(props: MediaStageProps) {
  const { assets, mode, onCaptionChange, onFinish } = props;
  const { strings } = useAppLanguage();
  const fade = useClosing(props.onCancel);
  // Starts empty, so `itemOf` is also asked for assets that have no entry yet.
  const [items, setItems] = useState<StageItems>(new Map());
  const [wantedIndex, setIndex] = useState(props.initialIndex ?? 0);
  // One value for all the layers, so two of them can't be open at once. Null is the plain stage.
  const [over, setOver] = useState<"crop" | "draw" | "text" | "discard" | null>(null);
  const [status, setStatus] = useState<"idle" | "busy" | "failed">("idle");
  const [progress, setProgress] = useState<number | null>(null);
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  // The function is returned as the effect's cleanup, not called here: a trim still running is
  // canceled when the stage unmounts.
  useEffect(() => cancelVideoTrim, []);

  // The wanted page may lie past the end once the owner passes fewer assets. With a wanted index
  // of 2 and two assets left, the last page, 1, is shown.
  const index = clamp(wantedIndex, 0, assets.length - 1);
  const asset = assets[index] ?? assets[0];
  const item = itemOf(items, asset.id);
  const source = sourceSize(asset);
  const exportOn = exportsVideos(props);
  const poster = useVideoPoster(asset, exportOn && asset.kind === "video");
  // For a video `usePictureUrl` stays undefined, so the poster takes its place and the picture
  // modes can work on a still. The poster is asked for only where videos can be exported.
  const url = usePictureUrl(asset) ?? poster;
  const busy = status === "busy";
  // Paging is blocked during the work, so the asset in view stays the same until it ends.
  const canPage = useLatestCallback(() => assets.length > 1 && !busy);
  const toMain = () => setOver(null);
  // While the question is open, going back answers it with "no" and returns to the stage.
  useBackHandler(over === "discard", toMain);

  function patch(change: Partial<StageItem>) {
    // Merges into the newest map rather than the one this render saw, so changes made in quick
    // succession don't overwrite each other.
    setItems((before) => patchItem(before, asset.id, change));
    // The modes apply through `patch` too, and this is what closes them. For the trim strip and
    // the instant tools there is nothing to close.
    toMain();
  }

  function takeTool(key: ToolKey) {
    // Turning and muting take effect at once and open no layer. The turn goes through `withEdits`
    // with the source size, just as an applied crop does.
    if (key === "rotate") return patch(withEdits(item, turnedOnce(item.edits), source));
    if (key === "sound") return patch({ muted: !item.muted });
    // The other tools cover the stage with a mode of their own, so the video must not play on
    // beneath it.
    player?.pause();
    setOver(key);
  }

  function back() {
    // Neither the close button nor going back leaves the stage while files are being made.
    if (busy) return;
    if (changedAssets(assets, items, exportOn).length > 0) setOver("discard");
    else fade.close();
  }

  // Both buttons do the same work, and `kind` only tells the owner which was pressed. After
  // success the status stays busy, so nothing can be pressed twice before the owner closes the
  // stage.
  function finish(kind: "send" | "done") {
    setStatus("busy");
    player?.pause();
    finishStage(assets, items, props, setProgress)
      .then(() => {
        // The haptic comes after the files are handed over, so a failed send gives none.
        if (kind === "send") feelSend();
        onFinish(kind);
      })
      .catch((error) => {
        // A canceled trim is no failure: it isn't reported, shows no failure line and leaves the
        // stage ready for another try. After a real failure the map is also still there, so the
        // button can be pressed again.
        if (!wasCanceled(error)) diagnostics.report("media_stage_failed", error);
        setStatus(wasCanceled(error) ? "idle" : "failed");
      })
      .finally(() => setProgress(null));
  }

  const title =
    assets.length > 1
      ? strings.stageTitle.replace("{n}", String(assets.length))
      : attachmentLabel(asset, strings);
  // Null until there is something to draw on. The three modes are mounted only with it, even if
  // `over` already names one.
  const picture = url ? { url, source, onCancel: toMain } : null;
  return (
    <>
      <FullScreenColumn label={title} testID="media-stage" ground="viewerStage" fade={fade} onBack={back}>
        <div className={editorStyles.bar}>
          <CancelButton disabled={busy} testID="stage-close" onPress={back} />
          <Text
            as="h1"
            variant="headline"
            align="center"
            lines={1}
            className={editorStyles.title}
            testID="stage-title"
          >
            {title}
          </Text>
          {mode === "compose" ? (
            <DoneButton appearance="glass" busy={busy} testID="stage-done" onPress={() => finish("done")} />
          ) : (
            <span className={styles.balance} />
          )}
        </div>
        <PictureArea margin={MARGIN} testID="stage-card-area">
          {(box) => (
            <div className={styles.cards}>
              <Pager assets={assets} index={index} canPage={canPage} onIndex={setIndex}>
                {(shown, active) => {
                  // Built for the page being drawn, which need not be the asset in view, so its
                  // item is looked up by its own id.
                  const card = { asset: shown, item: itemOf(items, shown.id), box };
                  if (shown.kind !== "video") return <PictureStageCard {...card} />;
                  // Only the active page gets the player. Another page would otherwise seek and
                  // mute a video that isn't its own.
                  return (
                    <VideoStageCard
                      {...card}
                      active={active}
                      player={active ? player : null}
                      onPlayer={setPlayer}
                    />
                  );
                }}
              </Pager>
            </div>
          )}
        </PictureArea>
        {status === "failed" && <FailureLine text={strings.editorFailed} testID="stage-failed" />}
        {asset.kind === "video" && props.onTrimAsset && (
          <TrimStrip
            {...{ asset, player }}
            trim={item.trim}
            disabled={busy}
            onChange={(trim) => patch({ trim })}
          />
        )}
        {progress !== null && <TrimProgress fraction={progress} testID="stage-trim" />}
        <ToolRow
          {...{ asset, item, exportOn }}
          chip={infoChipText(asset, { index, total: assets.length }, item, exportOn)}
          pictureReady={Boolean(url)}
          onTool={takeTool}
        />
        <div className={editorStyles.captionRow}>
          <CaptionField
            value={asset.caption ?? ""}
            busy={busy}
            testID="stage-caption"
            onChange={(text) => onCaptionChange(asset.id, text)}
          />
          {mode === "compose" ? (
            <SendButton count={assets.length} busy={busy} onPress={() => finish("send")} />
          ) : (
            <DoneButton size="composer" busy={busy} testID="stage-save" onPress={() => finish("done")} />
          )}
        </div>
      </FullScreenColumn>
      {picture && over === "crop" && (
        <CropMode
          {...picture}
          initial={item.edits}
          strokes={item.strokes}
          onApply={(edits) => patch(withEdits(item, edits, source))}
        />
      )}
      {picture && over === "draw" && (
        <DrawMode
          {...picture}
          edits={item.edits}
          initial={item.strokes}
          onApply={(strokes) => patch({ strokes })}
        />
      )}
      {picture && over === "text" && (
        <TextMode {...picture} item={item} onApply={(texts) => patch({ texts })} />
      )}
      {over === "discard" && (
        <ConfirmCard
          title={strings.discardEditsQuestion}
          body={strings.discardEditsBody}
          confirmLabel={strings.stageDiscard}
          onCancel={toMain}
          onConfirm={() => {
            // The question goes first, so it doesn't stay up while the stage fades out.
            toMain();
            fade.close();
          }}
        />
      )}
    </>
  );
}
