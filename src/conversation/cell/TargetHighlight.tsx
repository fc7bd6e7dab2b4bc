/*
 * Lays a ring over a bubble, runs one opacity animation on it and reports the message's id if that
 * animation finishes. A second effect moves the screen reader to the enclosing cell, or announces
 * its label while the user is writing. Both effects run again when the message id changes.
 */
import { useEffect, useRef } from "react";
import { animateElement } from "@/design/animation/animateElement";
import { radius } from "@/design/theme/tokens";
import { cubicBezier, easeOut } from "@/design/timing";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { BubbleTail } from "@/message/bubble/outline";
import { announce } from "@/platform/announce";
import { isWriting } from "@/platform/input/whoLeads";
import { BubbleOutlineRing } from "./BubbleOutlineRing";

const FADE_IN_MS = 180;
const HOLD_MS = 1200;
const FADE_OUT_MS = 450;
/**
 * 180 + 1200 + 450 = 1830 ms; keyframe offsets are fractions of this, so full opacity lasts from
 * 180 / 1830 ≈ 0.10 to 1380 / 1830 ≈ 0.75.
 */
const WHOLE_MS = FADE_IN_MS + HOLD_MS + FADE_OUT_MS;

const FADING = {
  duration: WHOLE_MS,
  keyframes: [
    { opacity: 0, easing: easeOut.css },
    { opacity: 1, offset: FADE_IN_MS / WHOLE_MS },
    { opacity: 1, offset: (FADE_IN_MS + HOLD_MS) / WHOLE_MS, easing: easeOut.css },
    { opacity: 0 },
  ],
};
/**
 * For reduced motion: the ring appears and goes at once, yet it still runs as an animation so that
 * its end is reported the same way.
 */
const STILL = { duration: 1600, keyframes: [{ opacity: 1 }, { opacity: 1 }] };
/**
 * The run as a whole stays linear so that the offsets fall at their real times; the easing of each
 * fade sits on its keyframe.
 */
const LINEAR = cubicBezier(0, 0, 1, 1);
/**
 * The resting style, which the animation overrides only while it runs. Without `pointerEvents` the
 * overlay would take the presses meant for the bubble.
 */
const UNSEEN = { opacity: 0, pointerEvents: "none" } as const;

interface TargetHighlightProps {
  messageId: string;
  /** Not called for a highlight that is taken away before its end. */
  onEnd?: (messageId: string) => void;
  tail?: BubbleTail | null;
}

/** The ring that shows for a moment around the bubble to which the user was taken. */
export function TargetHighlight({ messageId, onEnd, tail }: TargetHighlightProps) {
  const overlay = useRef<HTMLDivElement>(null);
  const reduceMotion = useReduceMotion();
  const chooseRun = useLatestCallback(() => (reduceMotion ? STILL : FADING));
  const report = useLatestCallback((id: string) => onEnd?.(id));

  useEffect(() => {
    if (!overlay.current) return;
    const { keyframes, duration } = chooseRun();
    return animateElement(overlay.current, keyframes, { duration, easing: LINEAR }, (finished) => {
      if (finished) report(messageId);
    });
  }, [messageId, chooseRun, report]);

  // So that a screen reader reads the message.
  useEffect(() => {
    const cell = overlay.current?.closest<HTMLElement>("[tabindex], button");
    if (!cell) return;
    // Focusing the cell would take the focus away from the field being written in, so the label is
    // spoken instead.
    if (isWriting()) return announce(cell.getAttribute("aria-label") ?? "");
    cell.focus({ preventScroll: true });
  }, [messageId]);

  return (
    <div
      ref={overlay}
      aria-hidden="true"
      className="fill"
      style={UNSEEN}
      data-testid="message-target-highlight"
    >
      <BubbleOutlineRing color="var(--color-highlight)" radius={radius.bubble} tail={tail} />
    </div>
  );
}
