import { type RefObject, useEffect, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachPinch } from "@/platform/input/touches";
import { keyboard } from "@/platform/keyboard/keyboard";

/** A pinch opens the navigator as soon as it is this close, or when it ends nearly so. */
const PINCH_WHILE_MOVING = 0.8;
const PINCH_AT_END = 0.82;

export type NavigatorState = ReturnType<typeof useNavigatorState>;

/** Whether the navigator covers the home. A pinch on `area` opens it. */
export function useNavigatorState(area: RefObject<HTMLElement | null>, active: boolean) {
  const [phase, setPhase] = useState<"open" | "closed" | "covered">("covered");
  // Only now, and not when a card asks for its conversation: the list must not show in between.
  if (!active && phase === "open") setPhase("covered");
  const open = phase === "open";

  const show = useLatestCallback(() => {
    keyboard.dismiss();
    setPhase("open");
  });
  const close = useLatestCallback(() => setPhase("closed"));

  useEffect(() => {
    if (!active || open || !area.current) return;
    return attachPinch(area.current, {
      onMove: ({ scale }) => scale < PINCH_WHILE_MOVING && show(),
      onEnd: ({ scale }) => scale < PINCH_AT_END && show(),
    });
  }, [area, active, open, show]);

  return { open, exitZoom: phase === "closed", show, close };
}
