/*
 * Lets a row be dragged to the left and calls `onReply` when it is let go far enough out. The pan
 * writes the distance into `progress`, a value from 0 to 1, and both the row's shift and the
 * arrow's look are computed from it. `pulled` keeps the arrow mounted from the start of a pan
 * until the closing movement has finished.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { feelSelection } from "@/design/haptics";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { settleSpring } from "@/design/timing";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachPan } from "@/platform/input/gestures";
import { reduceMotion } from "@/platform/window";
import styles from "./SwipeToReply.module.css";

/**
 * The row travels at most 62 pixels, and a reply needs a drag of more than 42, so the pull doesn't
 * have to reach its end.
 */
const INDICATOR_WIDTH = 62;
const REPLY_DISTANCE = 42;
const START_DISTANCE = 10;

/**
 * Where `value` lies between `from` and `to`, held to 0 and 1: `share(31, 0, 62)` is 0.5, and a
 * drag to the right gives a negative value and so 0.
 */
const share = (value: number, from: number, to: number) =>
  Math.max(0, Math.min((value - from) / (to - from), 1));

/** The arrow that a swipe uncovers; `progress` is 1 when it is in full view. */
function ReplyPullAction({ progress }: { progress: AnimatedValue }) {
  const look = animatedStyle([progress], () => {
    const appeared = share(progress.get(), 0, 0.55);
    // At full progress the scale is 0.6 + 0.4 + 0.12 = 1.12. The last growth begins at 0.68, about
    // 42 of the 62 pixels, which is where letting go starts to count as a reply.
    return { opacity: appeared, scale: 0.6 + 0.4 * appeared + 0.12 * share(progress.get(), 0.68, 1) };
  });
  return (
    <span
      ref={look}
      className={styles.indicator}
      style={{ width: INDICATOR_WIDTH }}
      data-testid="reply-pull-action"
    >
      <span className={styles.arrow}>
        <NativeControlIcon name="reply" size={24} />
      </span>
    </span>
  );
}

/** A row that can be pulled to the left to reply to it; it always springs back. */
export function SwipeToReply({ onReply, children }: { onReply?: () => void; children: ReactNode }) {
  const frame = useRef<HTMLDivElement>(null);
  const progress = useAnimatedValue(0);
  const [pulled, setPulled] = useState(false);
  const reply = useLatestCallback(() => onReply?.());
  const enabled = onReply !== undefined;

  useEffect(() => {
    if (!frame.current || !enabled) return;
    const close = () => {
      const atRest = (finished: boolean) => finished && setPulled(false);
      if (reduceMotion.getSnapshot()) progress.timing(0, { duration: 0 }, atRest);
      else progress.spring(0, { ...settleSpring, overshootClamping: true }, atRest);
    };
    return attachPan(frame.current, {
      axis: "x",
      direction: -1,
      startDistance: START_DISTANCE,
      failDistance: START_DISTANCE,
      onStart: () => setPulled(true),
      onMove: ({ dx }) => progress.set(share(-dx, 0, INDICATOR_WIDTH)),
      onCancel: close,
      onEnd({ dx }) {
        close();
        // The row is already on its way back here, whether or not a reply follows; a drag of
        // exactly 42 isn't enough.
        if (-dx <= REPLY_DISTANCE) return;
        feelSelection();
        reply();
      },
    });
  }, [enabled, progress, reply]);

  const shift = animatedStyle([progress], () => ({
    translate: progress.get() > 0 ? `${-progress.get() * INDICATOR_WIDTH}px` : "",
  }));
  return (
    <div ref={frame} className={styles.frame}>
      {pulled && <ReplyPullAction progress={progress} />}
      <div ref={shift}>{children}</div>
    </div>
  );
}
