import { focusedElement, isTextField } from "../input/focus";
import { systemTimers } from "../timers";
import { keyboard } from "./keyboard";

const LONGEST_WAIT_MS = 3000;

const MARK = "data-waiting-field";

/** Whether a field is awaited by a press that led here. It should take the focus, wherever one works. */
export const isFieldAwaited = (): boolean => focusedElement()?.hasAttribute(MARK) === true;

/**
 * A phone raises its keyboard only for a field that is focused inside a tap. Call this in the tap that leads to a
 * field which isn't there yet: an unseen one holds the keyboard until another takes the focus, and with it what has
 * been typed meanwhile. `atDesk`: also where there is no soft keyboard.
 */
export function focusWaitingField({ atDesk = false } = {}): void {
  if (!atDesk && !keyboard.isTracked()) return;
  const field = document.createElement("input");
  field.className = "visually-hidden";
  field.toggleAttribute(MARK, true);
  // Safari zooms in on a field with smaller text.
  field.style.cssText = "top: 0; font-size: 16px";
  field.tabIndex = -1;
  document.body.append(field);
  field.focus({ preventScroll: true });
  const remove = () => field.remove();
  const handOver = () => {
    if (field.value && isTextField(focusedElement())) document.execCommand("insertText", false, field.value);
  };
  field.addEventListener("blur", () => void Promise.resolve().then(handOver));
  // Not within the event: removing an element while it loses the focus throws.
  field.addEventListener("blur", () => systemTimers.after(0, remove));
  systemTimers.after(LONGEST_WAIT_MS, remove);
}
