import { together } from "@/lib/listen";
import { keyboard } from "@/platform/keyboard/keyboard";
import { systemTimers, type Timers } from "@/platform/timers";

/** The longest wait for the event that the keyboard has gone. */
export const KEYBOARD_LEAVE_MS = 450;

/** Dismisses the keyboard and runs `action` exactly once when it has gone; at once if none shows. */
export function leaveAfterKeyboard(action: () => void, timers: Timers = systemTimers): void {
  if (!keyboard.isVisible()) {
    action();
    return;
  }
  const finish = () => {
    stopWaiting();
    action();
  };
  const stopWaiting = together(
    keyboard.subscribe(({ type }) => type === "didHide" && finish()),
    timers.after(KEYBOARD_LEAVE_MS, finish),
  );
  keyboard.dismiss();
}
