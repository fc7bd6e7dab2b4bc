/*
 * Joins the reducer to an animated progress value. An accepted open or close changes the phase,
 * the layout effect then runs the progress to 1 or 0, and the end of that run dispatches settled
 * with the generation it began under.
 */
import { useLayoutEffect, useReducer } from "react";
import { easeOutCubic } from "@/design/animation/curves";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { useReduceMotion } from "@/design/useReduceMotion";
import { keyboard } from "@/platform/keyboard/keyboard";
import { DOCKED_FOCUS_LAB, type FocusLabTarget, reduceFocusLab } from "./focusLabModel";

const ENTER_MS = 280;
const LEAVE_MS = 220;

/** The keyboard's height of this frame, as the offset that it causes: 0 or less. */
export const keyboardOffset = () => -keyboard.liveHeight.getSnapshot();

/** The lab's phase, and the progress from docked (0) to focused (1). */
export function useThoughtFocusLab() {
  const [state, dispatch] = useReducer(reduceFocusLab, DOCKED_FOCUS_LAB);
  const progress = useAnimatedValue(0);
  const moves = !useReduceMotion();
  const { phase, generation } = state;

  useLayoutEffect(() => {
    if (phase !== "entering" && phase !== "leaving") return;
    const entering = phase === "entering";
    // Reduced motion sets the duration to 0 but keeps the timing call, because its callback is
    // what moves the phase on to focused or dock.
    const duration = moves ? (entering ? ENTER_MS : LEAVE_MS) : 0;
    progress.timing(entering ? 1 : 0, { duration, easing: easeOutCubic }, (finished) => {
      if (finished) dispatch({ type: "settled", generation });
    });
  }, [phase, generation, moves, progress]);

  return {
    state,
    progress,
    open: (target: FocusLabTarget) => dispatch({ type: "open", target }),
    close: () => dispatch({ type: "close" }),
  };
}
