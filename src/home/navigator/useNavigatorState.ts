import { type RefObject, useEffect, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachPinch } from "@/platform/input/touches";
import { keyboard } from "@/platform/keyboard/keyboard";
import { lazyViews } from "../lazyViews";
import { useRawPinch } from "./rawPinch";

/** A pinch that stops just short of opening the navigator still does when it ends. */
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
    const begin = () => setPhase("open");
    const { loaded, load } = lazyViews.navigator;
    // The list fades only when the deck can take its place. A failed load is tried again there, and reported.
    if (loaded.getSnapshot()) begin();
    else load().then(begin, begin);
  });
  const close = useLatestCallback(() => setPhase("closed"));

  useRawPinch(area, { enabled: active && !open, onPinchIn: show });
  useEffect(() => {
    if (!active || open || !area.current) return;
    return attachPinch(area.current, {
      onEnd: ({ scale }) => scale < PINCH_AT_END && show(),
    });
  }, [area, active, open, show]);

  return { open, exitZoom: phase === "closed", show, close };
}
