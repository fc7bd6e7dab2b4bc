import { useLayoutEffect } from "react";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { setFocusDockExtent, ThoughtFocusBackdrop } from "../../focus/ThoughtFocusBackdrop";

/** The scrim under a focus. It fills its positioned parent and goes on behind a dock of this height. */
export function FocusScrim({ progress, dock }: { progress: AnimatedValue; dock: number }) {
  const dockExtent = useAnimatedValue(dock);
  useLayoutEffect(() => setFocusDockExtent(dockExtent, dock), [dockExtent, dock]);
  return <ThoughtFocusBackdrop progress={progress} dockExtent={dockExtent} />;
}
