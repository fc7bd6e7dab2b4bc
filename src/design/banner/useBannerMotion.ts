/*
 * Drives a single offset that arrival, swipe, return and dismissal share. Once `dismiss` has set
 * `gone`, `follow` and `settleBack` do nothing, so a late finger movement can't disturb the way
 * out.
 */
import { useLayoutEffect, useRef, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useAnimatedValue } from "../animation/useAnimatedValue";
import { durations, easeOut } from "../timing";
import { draggedOffset } from "./bannerSwipe";

const ENTERS_FROM = -140;
const LEAVES_TO = -160;
const LEAVE_MS = 180;

/** The banner's vertical offset from its arrival to its dismissal, which calls `onDismiss` once. */
export function useBannerMotion(reduced: boolean, onDismiss: () => void) {
  // State keeps the first value of `reduced`, so a later change of it can't replay the arrival.
  const [slidesIn] = useState(!reduced);
  const offset = useAnimatedValue(slidesIn ? ENTERS_FROM : 0);
  const gone = useRef(false);
  useLayoutEffect(() => {
    if (slidesIn) offset.timing(0, { duration: durations.arrival, easing: easeOut });
  }, [slidesIn, offset]);

  const reportGone = useLatestCallback(() => onDismiss());
  const dismiss = useLatestCallback(() => {
    if (gone.current) return;
    gone.current = true;
    // With reduced motion no animation runs that could take `reportGone` as its callback, so it's
    // called directly.
    if (reduced) reportGone();
    else offset.timing(LEAVES_TO, { duration: LEAVE_MS }, reportGone);
  });
  const follow = useLatestCallback((dy: number) => {
    if (!gone.current) offset.set(draggedOffset(dy));
  });
  const settleBack = useLatestCallback(() => {
    if (!gone.current) offset.timing(0, { duration: reduced ? 0 : durations.quick, easing: easeOut });
  });
  return { offset, dismiss, follow, settleBack };
}
