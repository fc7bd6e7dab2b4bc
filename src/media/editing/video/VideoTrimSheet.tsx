/*
 * Shows a video with two handles to choose a part, and has that part cut into a new file.
 * `VideoTrimSheet` holds the status and whether anything is cut off, while the range lives in
 * `useTrimPreview` inside `TrimBody`, which is there only once both `uri` and `url` are. Saving
 * hands the range up to `cut`, and progress, failure or cancellation comes back down as `status`.
 * A finished file goes to `onSave`.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { diagnostics } from "@/diagnostics/diagnostics";
import { formatSize } from "@/message/attachmentFacts";
import { focusedElement } from "@/platform/input/focus";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import { cutsLateOnly } from "@/platform/video/hiddenFrames";
import type { Asset } from "@/repositories/client";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { trimTexts } from "@/strings/web/editing";
import { namedAssetUri } from "../../files/assetFiles";
import { useObjectUrl } from "../../files/useObjectUrl";
import { useClosing } from "../../viewer/useClosing";
import { EditorLayer, FailureLine, NoteLine } from "../EditorLayer";
import editorStyles from "../editor.module.css";
import { CancelButton } from "../editorButtons";
import { TrimBar } from "./TrimBar";
import { TrimProgress } from "./TrimProgress";
import styles from "./trim.module.css";
import {
  canSave,
  canTrim,
  estimatedBytes,
  formatTrimTime,
  isCut,
  minTrimMs,
  rangeLengthMs,
  type TrimRange,
} from "./trimRange";
import { useTrimPreview } from "./useTrimPreview";
import { cancelVideoTrim, trimVideo, type VideoEditResult, wasCanceled } from "./videoEdit";

/** A number is the share done of a running cut. */
type TrimStatus = "idle" | "failed" | "noRoom" | number;

/**
 * Shown as start, length, end, but read out as one text in the order start, end, length. The
 * visible pairs are `aria-hidden`, so that nothing is read twice.
 */
function Readouts({ range }: { range: TrimRange }) {
  const { strings } = useAppLanguage();
  const start = [strings.videoTrimStartShort, formatTrimTime(range.startMs)];
  const end = [strings.videoTrimEndShort, formatTrimTime(range.endMs)];
  const length = [strings.videoTrimLength, formatTrimTime(rangeLengthMs(range))];
  return (
    <div role="status" className={styles.readouts} data-testid="video-trim-readout">
      <span className="visually-hidden">{[start, end, length].map((pair) => pair.join(" ")).join(", ")}</span>
      {[start, length, end].map((pair) => (
        <div key={pair[0]} aria-hidden className={styles.readout}>
          <Text variant="caption" color="textSecondary">
            {pair[0]}
          </Text>
          <Text variant={pair === length ? "headline" : "callout"}>{pair[1]}</Text>
        </div>
      ))}
    </div>
  );
}

interface TrimBodyProps {
  asset: Asset;
  uri: string;
  url: string;
  status: TrimStatus;
  /** Another part was chosen: not the whole video, or the whole again. */
  onChange: (cuts: boolean) => void;
  onClose: () => void;
  onCut: (range: TrimRange) => void;
}

function TrimBody({ asset, uri, url, status, onChange, onClose, onCut }: TrimBodyProps) {
  const { strings } = useAppLanguage();
  const { startStays } = useWebTexts(trimTexts);
  // State and not a ref: setting it renders again, so `useTrimPreview` gets the element once it is
  // mounted and can make its player.
  const [video, setVideo] = useState<HTMLVideoElement | null>(null);
  const preview = useTrimPreview(video, url, asset.durationMs);
  const { durationMs, range, playing } = preview;
  // False while no duration is known, and for a video of a second or less. A note then takes the
  // place of the handles, and playing and saving are off.
  const trimmable = canTrim(durationMs);
  // Asks for the type, since a cut that has just begun has the status 0, which is falsy.
  const working = typeof status === "number";
  const weight = formatSize(estimatedBytes(asset.sizeBytes, range, durationMs));
  // At the limit the note tells why a handle goes no further: in a video of 10 seconds, once 1000
  // ms are left.
  const shortest = rangeLengthMs(range) <= minTrimMs(durationMs);
  const advice = range.startMs > 0 && cutsLateOnly() ? startStays : strings.videoTrimUnchanged;

  const bar = useRef<HTMLDivElement>(null);
  // Runs on mount and whenever a cut starts or ends. The close button is disabled during a cut, so
  // it can take the focus only afterwards. Focus that is already somewhere else stays there.
  useLayoutEffect(() => {
    // Gone with the focus may be the bar that showed while the video loaded, or the button that cancelled a cut.
    if (!working && !focusedElement()) bar.current?.querySelector("button")?.focus({ preventScroll: true });
  }, [working]);
  return (
    <>
      <div ref={bar} className={editorStyles.bar}>
        <CancelButton disabled={working} testID="video-trim-close" onPress={onClose} />
        <Text
          as="h1"
          aria-label={strings.videoTrimTitle}
          variant="headline"
          align="center"
          lines={2}
          cap={1.4}
          className={editorStyles.title}
          testID="video-trim-range"
        >
          {trimmable
            ? `${formatTrimTime(range.startMs)} – ${formatTrimTime(range.endMs)} · ${weight}`
            : strings.videoTrimTitle}
        </Text>
        <NativeGlassButton
          symbol="save"
          appearance="filled"
          label={strings.videoTrimSave}
          busy={working}
          disabled={working || !canSave(range, durationMs)}
          testID="video-trim-save"
          onPress={() => {
            // The play button is disabled during a cut, so a preview left playing could not be
            // paused with it.
            preview.pause();
            onCut(range);
          }}
        />
      </div>
      <div className={styles.preview} data-testid="video-trim-preview">
        {/* biome-ignore lint/a11y/useMediaCaption: a person's own video has no captions */}
        <video ref={setVideo} className={styles.video} playsInline disablePictureInPicture preload="auto" />
        <Pressable
          label={playing ? strings.videoTrimPause : strings.videoTrimPlay}
          disabled={working || !trimmable}
          className={styles.play}
          testID="video-trim-play"
          onPress={preview.toggle}
        >
          <NativeControlIcon name={playing ? "pause" : "play"} />
        </Pressable>
      </div>
      {trimmable ? (
        <>
          <TrimBar
            {...{ uri, durationMs, range }}
            mimeType={asset.mimeType}
            height={56}
            disabled={working}
            testID="video-trim"
            onGrab={preview.grab}
            onRangeChange={(next, handle) => {
              // The range stays in the preview's hook, and the parent learns just whether it
              // differs from the whole. Moving both handles back to the ends reports false again.
              preview.choose(next, handle);
              onChange(isCut(next, durationMs));
            }}
          />
          <Readouts range={range} />
          <NoteLine text={shortest ? strings.videoTrimMinimum : advice} />
        </>
      ) : (
        <NoteLine text={strings.videoTrimUnavailable} testID="video-trim-unavailable" />
      )}
      {working && <TrimProgress fraction={status} testID="video-trim" />}
      {(status === "failed" || status === "noRoom") && (
        <FailureLine text={strings.videoTrimFailed} noRoom={status === "noRoom"} testID="video-trim-failed" />
      )}
    </>
  );
}

interface VideoTrimSheetProps {
  /** Give each asset a sheet of its own. */
  asset: Asset;
  onCancel: () => void;
  /** Takes the new file over, and closes the sheet. A rejection counts as a failed save. */
  onSave: (result: VideoEditResult) => Promise<void>;
}

/** Cuts the beginning and the end off a video, into a new file. */
export function VideoTrimSheet({ asset, onCancel, onSave }: VideoTrimSheetProps) {
  const { strings } = useAppLanguage();
  const fade = useClosing(onCancel);
  const uri = namedAssetUri(asset);
  const url = useObjectUrl(uri, asset.mimeType);
  const [status, setStatus] = useState<TrimStatus>("idle");
  const [cuts, setCuts] = useState(false);
  // The cleanup stops a cut that still runs when the sheet unmounts. With no job running,
  // `cancelVideoTrim` does nothing.
  useEffect(() => cancelVideoTrim, []);

  // Does nothing while a cut runs, which has a cancel button of its own. After a failure the
  // status is a string, so closing works again.
  function close() {
    if (typeof status !== "number") leaveEdits(cuts, fade.close, strings.discardEditsBody);
  }

  function cut(file: string, { startMs, endMs }: TrimRange) {
    // Set before any progress is reported, so that the controls lock and the progress row shows at
    // once.
    setStatus(0);
    // `setStatus` is also the progress callback, so a reported fraction becomes the status.
    // Success sets none, because `onSave` closes the sheet. A null result means that no module for
    // trimming was found.
    trimVideo(file, startMs, endMs, setStatus)
      .then((result) => (result ? onSave(result) : setStatus("failed")))
      .catch((error) => {
        // Canceling is no error: the sheet goes back to idle with the range kept, and nothing is
        // reported.
        if (wasCanceled(error)) return setStatus("idle");
        diagnostics.report("video_trim_failed", error);
        setStatus(seemsOutOfRoom(error) ? "noRoom" : "failed");
      });
  }

  // Without both addresses there is just the close button and a message: the spinner while `url`
  // is undefined, otherwise the alert.
  return (
    <EditorLayer label={strings.videoTrimTitle} testID="video-trim-sheet" fade={fade} onBack={close}>
      {uri && url ? (
        <TrimBody
          {...{ asset, uri, url, status }}
          onChange={setCuts}
          onClose={close}
          onCut={(range) => cut(uri, range)}
        />
      ) : (
        <>
          <div className={editorStyles.bar}>
            <CancelButton testID="video-trim-close" onPress={close} />
          </div>
          <div className={styles.middle}>
            {url === undefined ? (
              <ActivityIndicator label={strings.videoPreparing} />
            ) : (
              <Text role="alert">{strings.videoTrimUnavailable}</Text>
            )}
          </div>
        </>
      )}
    </EditorLayer>
  );
}
