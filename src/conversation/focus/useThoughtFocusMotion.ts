import { useLayoutEffect, useState } from "react";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { easeOutCubic } from "@/design/animation/curves";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { useReduceMotion } from "@/design/useReduceMotion";

const SHOW_MS = 280;
const HIDE_MS = 220;

/** How far the focus layer is shown, from 0 to 1. It is `visible` from its activation until it has faded out. */
export function useThoughtFocusMotion(active: boolean): { progress: AnimatedValue; visible: boolean } {
  const progress = useAnimatedValue(0);
  const moves = !useReduceMotion();
  const [visible, setVisible] = useState(active);
  if (active && !visible) setVisible(true);

  useLayoutEffect(() => {
    if (!visible) return;
    const duration = moves ? (active ? SHOW_MS : HIDE_MS) : 0;
    progress.timing(active ? 1 : 0, { duration, easing: easeOutCubic }, (finished) => {
      if (finished) setVisible(active);
    });
  }, [active, visible, moves, progress]);

  return { progress, visible: active || visible };
}
