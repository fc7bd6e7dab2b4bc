import { type ReactNode, useEffectEvent, useLayoutEffect, useRef } from "react";
import { together } from "@/lib/listen";
import { keyboard } from "@/platform/keyboard/keyboard";
import styles from "./KeyboardSpacer.module.css";
import type { KeyboardHold } from "./keyboardHold";
import { followKeyboardSpace } from "./keyboardSpace";
import { useKeyboardHold } from "./useKeyboardHold";

export interface KeyboardSpacerProps {
  /** Taken off the covered height: the room that the screen already leaves at its bottom. */
  tuck: number;
  /** Without one, the spacer only follows the keyboard. */
  hold?: KeyboardHold;
  smooth?: boolean;
  /** Added to the height, with or without a keyboard. */
  extra?: number;
  children?: ReactNode;
}

/** As high as the part of the screen that the soft keyboard covers. It moves frame by frame without a React draw. */
export function KeyboardSpacer({
  tuck,
  hold: givenHold,
  smooth = false,
  extra = 0,
  children,
}: KeyboardSpacerProps) {
  const ownHold = useKeyboardHold();
  const hold = givenHold ?? ownHold;
  const view = useRef<HTMLDivElement>(null);
  const sampled = useEffectEvent(() => ({ tuck, extra }));

  useLayoutEffect(() => {
    const element = view.current;
    if (!element || !keyboard.isTracked()) return;
    const { covered, stop } = followKeyboardSpace({ hold, smooth, sampled: () => sampled() });
    const write = () => element.style.setProperty("--covered", `${covered.getSnapshot()}px`);
    write();
    return together(covered.subscribe(write), stop);
  }, [hold, smooth]);

  return (
    <div
      ref={view}
      className={styles.spacer}
      style={{ height: `calc(max(0px, var(--covered, 0px) - ${tuck}px) + ${extra}px)` }}
      data-testid="keyboard-spacer"
    >
      {children}
    </div>
  );
}
