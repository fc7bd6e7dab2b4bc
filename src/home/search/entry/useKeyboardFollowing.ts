import { type RefObject, useEffect, useLayoutEffect, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { appState } from "@/platform/appState";
import { monotonicNow } from "@/platform/idle";
import { focusedElement, isTextField } from "@/platform/input/focus";
import { keyboard } from "@/platform/keyboard/keyboard";
import { systemTimers } from "@/platform/timers";
import {
  createKeyboardFollower,
  type KeyboardFollower,
  shouldResetKeyboardGeometry,
} from "./keyboardFollower";

// A browser reports the keyboard's height once and late, and sometimes not at all. These checks set the bar down again.
const CHECK_AFTER_RETURN_MS = 150;
const CHECK_AFTER_COLLAPSE_MS = 250;
const CHECK_AFTER_BLUR_MS = 450;
const CHECK_AFTER_WIDENING_MS = 900;

interface BarState {
  expanded: boolean;
  focused: boolean;
  wide: boolean;
  /** The field turned out not to have the focus. */
  onFocusLost: () => void;
}

function useAfter(delayMs: number, condition: boolean, task: () => void): void {
  const run = useLatestCallback(task);
  useEffect(() => (condition ? systemTimers.after(delayMs, run) : undefined), [delayMs, condition, run]);
}

/** Lets the bar follow the keyboard of a field inside `card`, without a draw of React's. */
export function useKeyboardFollowing(
  card: RefObject<HTMLElement | null>,
  { expanded, focused, wide, onFocusLost }: BarState,
): KeyboardFollower {
  const [follower] = useState(() => createKeyboardFollower(monotonicNow));
  const hasFocusedField = useLatestCallback(() => {
    const element = focusedElement();
    return isTextField(element) && card.current?.contains(element) === true;
  });
  const check = useLatestCallback((keyboardHidden: boolean) => {
    const fieldFocused = hasFocusedField();
    if (!fieldFocused) onFocusLost();
    const keyboardVisible = keyboard.isVisible() === true;
    if (shouldResetKeyboardGeometry({ keyboardHidden, fieldFocused, keyboardVisible })) follower.reset();
  });

  useEffect(
    () =>
      keyboard.subscribe((event) => {
        // A field that kept the focus while its keyboard was hidden gets it back without a focus event.
        if (event.type === "start" && event.height > 0 && hasFocusedField()) follower.engage();
        follower.onKeyboardEvent(event);
        if (event.type === "didHide") check(true);
      }),
    [follower, hasFocusedField, check],
  );
  useLayoutEffect(() => {
    if (!wide) return;
    follower.openWide();
    return follower.closeWide;
  }, [wide, follower]);

  useAfter(CHECK_AFTER_RETURN_MS, useStore(appState) === "active", () => check(false));
  useAfter(CHECK_AFTER_COLLAPSE_MS, !expanded, () => check(false));
  useAfter(CHECK_AFTER_BLUR_MS, !focused, () => check(false));
  useAfter(CHECK_AFTER_WIDENING_MS, wide, () => keyboard.isVisible() || follower.drop());
  return follower;
}
