/*
 * Moves its box with a vertical pull and, when the pull ends, lets the pull rules decide whether
 * to open or dismiss. The finger's travel goes through pullDisplacement into an animated value,
 * and a subscription writes that to the element's transform without a render. The decision uses
 * the raw travel, not the damped displacement.
 */
import { type ReactNode, useEffect, useRef } from "react";
import { translateY, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { useReduceMotion } from "@/design/useReduceMotion";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachPan } from "@/platform/input/gestures";
import { pullDisplacement, shouldDismissPull } from "./pullRules";

const START_DISTANCE = 18;
const FAIL_DISTANCE = 14;
const RETURN_MS = 160;

interface PullToDismissProps {
  enabled: boolean;
  /** The composer is put away: a pull up opens it, if there is an `onOpen`. */
  retracted?: boolean;
  onDismiss(): void;
  onOpen?(): void;
  className?: string;
  children: ReactNode;
}

/** A mouse that drags over the field selects text. */
const isPull = ({ pointerType, target }: PointerEvent) =>
  pointerType !== "mouse" || !(target as Element).matches(":read-write");

/** Lets a finger pull the composer down to put the keyboard away, and up to write again. */
export function PullToDismiss({
  enabled,
  retracted = false,
  onDismiss,
  onOpen,
  className,
  children,
}: PullToDismissProps) {
  const box = useRef<HTMLDivElement>(null);
  const displacement = useAnimatedValue(0);
  const moves = !useReduceMotion();
  const opens = onOpen !== undefined;
  // Without an onOpen, a retracted composer is treated like an open one: it follows a pull down,
  // and a commit calls onDismiss.
  const closed = retracted && opens;
  const commit = useLatestCallback(() => (closed ? onOpen?.() : onDismiss()));

  useEffect(() => {
    const element = box.current;
    if (!enabled || !element) return;
    // shouldDismissPull counts downwards, so a pull up is mirrored before it is judged: a dy of
    // -30 times -1 gives 30, which passes the commit distance of 28.
    const towards = closed ? -1 : 1;
    // Runs after a commit as well as after a pull that fell short or was cancelled, so the box
    // returns to 0 in each case.
    const goBack = () => displacement.timing(0, { duration: moves ? RETURN_MS : 0 });
    return together(
      attachPan(element, {
        axis: "y",
        direction: opens ? undefined : 1,
        startDistance: START_DISTANCE,
        failDistance: FAIL_DISTANCE,
        accepts: isPull,
        // With reduced motion the box stays at 0, yet the pull still commits, because onEnd reads
        // dy itself.
        onMove: ({ dy }) => displacement.set(moves ? pullDisplacement(dy, closed) : 0),
        onEnd({ dy, velocityY }) {
          goBack();
          if (shouldDismissPull(dy * towards, velocityY * towards, true)) commit();
        },
        onCancel: goBack,
      }),
      () => displacement.set(0),
      displacement.subscribe(() => {
        element.style.transform = translateY(displacement.get());
      }),
    );
  }, [enabled, opens, closed, moves, displacement, commit]);

  return (
    <div ref={box} className={className}>
      {children}
    </div>
  );
}
