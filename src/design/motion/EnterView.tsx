import { type HTMLAttributes, useLayoutEffect, useRef } from "react";
import { animateElement } from "../animation/animateElement";
import { durations, easeOut, GLASS_ENTER_SCALE, RISE } from "../timing";

const ENTRANCES = {
  rise: { opacity: [0, 1], transform: [`translateY(${RISE}px)`, "none"] },
  glass: { transform: [`translateY(${RISE}px) scale(${GLASS_ENTER_SCALE})`, "none"] },
  fade: { opacity: [0, 1] },
};

interface EnterViewProps extends HTMLAttributes<HTMLDivElement> {
  /** The content stands still. */
  reduceMotion: boolean;
  /** The place among siblings that enter one after another. */
  index?: number;
  delayMs?: number;
  variant?: keyof typeof ENTRANCES;
  /** Every new value plays the entrance again. */
  replayKey?: unknown;
  testID?: string;
}

/** A container whose content enters with a short rise, fade or glass settle. */
export function EnterView({
  reduceMotion,
  index = 0,
  delayMs = 0,
  variant = "rise",
  replayKey,
  testID,
  ...container
}: EnterViewProps) {
  const view = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (reduceMotion || !view.current) return;
    const delay = delayMs + index * durations.stagger;
    return animateElement(view.current, ENTRANCES[variant], {
      duration: durations.enter,
      easing: easeOut,
      delay,
    });
  }, [reduceMotion, delayMs, index, variant, replayKey]);
  return <div ref={view} data-testid={testID} {...container} />;
}
