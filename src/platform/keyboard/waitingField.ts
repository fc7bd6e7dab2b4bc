import { systemTimers } from "../timers";
import { keyboard } from "./keyboard";

const LONGEST_WAIT_MS = 3000;

/**
 * A phone raises its keyboard only for a field that is focused inside a tap. Call this in the tap that leads
 * to a field which isn't there yet: an unseen one holds the keyboard until another takes the focus.
 */
export function focusWaitingField(): void {
  if (!keyboard.isTracked()) return;
  const field = document.createElement("input");
  field.className = "visually-hidden";
  // Safari zooms in on a field with smaller text.
  field.style.cssText = "top: 0; font-size: 16px";
  field.tabIndex = -1;
  document.body.append(field);
  field.focus({ preventScroll: true });
  const remove = () => field.remove();
  // Not within the event: removing an element while it loses the focus throws.
  field.addEventListener("blur", () => systemTimers.after(0, remove));
  systemTimers.after(LONGEST_WAIT_MS, remove);
}
