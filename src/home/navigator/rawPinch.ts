import { type RefObject, useEffect } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { observeTouches, type TouchObserver } from "@/platform/input/touches";
import type { Point } from "@/platform/measure";

interface RawPinchOptions {
  onPinchIn?(): void;
  onPinchOut?(): void;
  threshold?: number;
}

const distance = ([a, b]: readonly Point[]) => (a && b ? Math.hypot(a.x - b.x, a.y - b.y) : 0);

/** How far two fingers are apart, against how far they were; 1 when they began at one point. */
export function pinchRatio(start: readonly Point[], current: readonly Point[]): number {
  return distance(start) === 0 ? 1 : distance(current) / distance(start);
}

/** Reports a pinch once, as soon as exactly two fingers have closed or spread past the threshold. */
export function watchRawPinch(options: () => RawPinchOptions): TouchObserver {
  let start: readonly Point[] | null = null;
  return {
    onStart({ touches }) {
      start = touches.length === 2 ? touches : null;
    },
    onMove({ touches }) {
      if (!start || touches.length !== 2) return;
      const { onPinchIn, onPinchOut, threshold = 0.8 } = options();
      const ratio = pinchRatio(start, touches);
      const report = ratio < threshold ? onPinchIn : ratio > 1 / threshold && onPinchOut;
      if (!report) return;
      start = null;
      report();
    },
    onEnd({ touches }) {
      if (touches.length < 2) start = null;
    },
    onCancel() {
      start = null;
    },
  };
}

export function useRawPinch(
  area: RefObject<HTMLElement | null>,
  { enabled, ...options }: RawPinchOptions & { enabled: boolean },
): void {
  const latest = useLatestCallback(() => options);
  useEffect(() => {
    if (enabled && area.current) return observeTouches(area.current, watchRawPinch(latest));
  }, [area, enabled, latest]);
}
