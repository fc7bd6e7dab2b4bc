/*
 * Shows a video's frames in a strip with a start and an end handle over it, by which touch or
 * keyboard picks the part to keep. The bar is controlled: it measures its own width, turns times
 * into pixels with it, and reports each wanted range through onRangeChange. The new range shows
 * only when the parent passes it back. Both handles are the same component, told apart by their
 * name.
 */
import { useRef } from "react";
import { css } from "@/design/css";
import { size } from "@/design/theme/tokens";
import { useLaidOutWidth } from "@/design/useLaidOutHeight";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { NoteLine } from "../EditorLayer";
import { onArrowKey, useDrag } from "../useDrag";
import styles from "./trim.module.css";
import {
  dragHandle,
  formatTrimTime,
  frameCount,
  handleTime,
  msToX,
  rangeLengthMs,
  stepHandle,
  type TrimHandle,
  type TrimRange,
} from "./trimRange";
import { useFrames } from "./useFrames";

const FRAME_WIDTH = 44;

interface TrimBarProps {
  uri: string;
  mimeType: string;
  durationMs: number;
  range: TrimRange;
  height: number;
  disabled: boolean;
  /** The start of its parts' identifiers. */
  testID: string;
  /**
   * Called when a drag starts, not for arrow keys, which go straight to onRangeChange.
   */
  onGrab: (handle: TrimHandle) => void;
  onRangeChange: (range: TrimRange, handle: TrimHandle) => void;
}

function Grip(props: TrimBarProps & { handle: TrimHandle; barWidth: number }) {
  const { handle, barWidth, range, durationMs, disabled, onRangeChange } = props;
  const { strings } = useAppLanguage();
  // The range is the one from the moment of the grab, and x is the whole way since then, so each
  // move is worked out from the same start. Using the newest range here would count the way
  // covered again with every move.
  const attach = useDrag(() => {
    if (disabled) return null;
    props.onGrab(handle);
    return { onMove: ({ x }) => onRangeChange(dragHandle(range, handle, x, barWidth, durationMs), handle) };
  });
  const time = handleTime(range, handle);
  // Where the two lie close, each keeps its side of the middle: the end would otherwise cover the start.
  const overlap = (size.touchMin - msToX(rangeLengthMs(range), barWidth, durationMs)) / 2;
  // Only the end handle is clipped, from its left side. If touchMin were 44 and the handles 20
  // pixels apart, 12 pixels would go. A clipped area takes no touches either, so they reach the
  // start handle below.
  const clipPath = handle === "end" && overlap > 0 ? `inset(0 0 0 ${overlap}px)` : undefined;
  return (
    <div
      ref={attach}
      role="slider"
      tabIndex={0}
      aria-label={handle === "start" ? strings.videoTrimStart : strings.videoTrimEnd}
      aria-valuemin={0}
      aria-valuemax={durationMs}
      aria-valuenow={time}
      aria-valuetext={formatTrimTime(time)}
      aria-disabled={disabled}
      className={styles.grip}
      style={{ left: msToX(time, barWidth, durationMs), clipPath }}
      data-testid={`${props.testID}-handle-${handle}`}
      onKeyDown={onArrowKey(({ x, y }) => {
        // Right and up step later, left and down earlier: with Shift, up gives y = -10 and so 10
        // steps.
        if (!disabled) onRangeChange(stepHandle(range, handle, x - y, durationMs), handle);
      })}
    >
      <span className={styles.block} />
    </div>
  );
}

/** The video's frames side by side, under two handles that choose the part to keep. */
export function TrimBar(props: TrimBarProps) {
  const { uri, mimeType, durationMs, range, height, testID } = props;
  const { strings } = useAppLanguage();
  const bar = useRef<HTMLDivElement>(null);
  // 0 until the bar has been laid out, so the frame count and the positions are worked out again
  // once the width is known.
  const barWidth = useLaidOutWidth(bar) ?? 0;
  // Missing frames draw nothing yet, while an empty list brings the note that they failed; the
  // handles are there in both cases.
  const frames = useFrames(uri, mimeType, durationMs, frameCount(barWidth, FRAME_WIDTH));
  const left = msToX(range.startMs, barWidth, durationMs);
  const width = msToX(range.endMs, barWidth, durationMs) - left;
  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset brings a layout of its own */}
      <div
        ref={bar}
        role="group"
        aria-label={strings.videoTrimFrames}
        className={styles.strip}
        style={css({ "--bar-height": `${height}px` })}
        data-testid={`${testID}-bar`}
      >
        <div className={styles.frames}>
          {frames?.map((frame, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two frames can be the same picture
            <img key={index} src={frame} alt="" draggable={false} />
          ))}
          <div className={styles.kept} style={{ left, width }} />
        </div>
        <Grip {...props} handle="start" barWidth={barWidth} />
        <Grip {...props} handle="end" barWidth={barWidth} />
      </div>
      {frames?.length === 0 && (
        <NoteLine text={strings.videoTrimFramesFailed} testID={`${testID}-frames-failed`} />
      )}
    </>
  );
}
