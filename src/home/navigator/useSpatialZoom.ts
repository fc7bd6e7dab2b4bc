import { useLayoutEffect, useState } from "react";
import { easeOutCubic } from "@/design/animation/curves";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { useReduceMotion } from "@/design/useReduceMotion";

export const SPATIAL_ZOOM_OPEN_MS = 320;
export const SPATIAL_ZOOM_CLOSE_MS = 260;

/** None at rest, where it would make the layer a stacking context. */
const scaled = (factor: number) => (factor === 1 ? "" : `scale(${factor})`);

/** The zoom between the list and the navigator, as a `ref` for each. Without `exitZoom` the navigator goes at once. */
export function useSpatialZoom(open: boolean, exitZoom: boolean) {
  const moves = !useReduceMotion();
  const zoom = useAnimatedValue(open ? 1 : 0);
  const [shown, setShown] = useState(open);
  if (open && !shown) setShown(true);

  useLayoutEffect(() => {
    const duration = open ? SPATIAL_ZOOM_OPEN_MS : SPATIAL_ZOOM_CLOSE_MS;
    const animates = moves && (open || exitZoom) && zoom.get() !== Number(open);
    zoom.timing(Number(open), { duration: animates ? duration : 0, easing: easeOutCubic }, (finished) => {
      if (finished && !open) setShown(false);
    });
  }, [zoom, open, exitZoom, moves]);

  return {
    mounted: open || shown,
    homeStyle: animatedStyle([zoom], () => ({
      opacity: 1 - zoom.get(),
      transform: scaled(1 - 0.1 * zoom.get()),
    })),
    overviewStyle: animatedStyle([zoom], () => ({
      opacity: zoom.get(),
      transform: scaled(1 + 0.14 * (1 - zoom.get())),
    })),
  };
}
