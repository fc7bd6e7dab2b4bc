import { listen, together } from "@/lib/listen";
import { focusedElement, isTextField } from "./focus";

/** Keys that lead somewhere even from a text field, where all others only write. */
const LEADING_KEY = /^(Tab|Escape|Arrow)/;
/** A label, or the app itself, passes a press on within this time, as a click without a count. */
const PASSED_ON_WITHIN_MS = 300;

/** What the person presses with: "touch", "pen" or "mouse"; null while keys or a screen reader are in use. */
export const pointerInUse = (): string | null => document.documentElement.dataset.pointer ?? null;

/**
 * Marks the page with `data-pointer` from a press until a key does more than write, or a screen reader presses;
 * stylesheets draw no focus ring then. The browser's own rule isn't enough: it counts typing, also on a phone's
 * keyboard, as moving by keys, and doesn't notice a press that leaves the focus in the field. Returns a function
 * that ends it.
 */
export function markPointerUse(): () => void {
  const { dataset } = document.documentElement;
  let lastPointer = Number.NEGATIVE_INFINITY;
  const unmark = () => void delete dataset.pointer;
  // For a screen reader the browser makes up a press: its pointer has no size, or the presses of the mouse, which
  // `detail` counts, are none when the button goes down. Chromium counts one for the click after that.
  const onPointer = ({ type, pointerType, width, height, timeStamp }: PointerEvent) => {
    lastPointer = timeStamp;
    if (width === 0 && height === 0) unmark();
    else if (type === "pointerdown") dataset.pointer = pointerType;
  };
  const onMouse = ({ type, detail, timeStamp }: MouseEvent) => {
    if (detail > 0) lastPointer = timeStamp;
    else if (type === "mousedown" || timeStamp - lastPointer > PASSED_ON_WITHIN_MS) unmark();
  };
  const onKey = ({ key }: KeyboardEvent) => {
    if (!isTextField(focusedElement()) || LEADING_KEY.test(key)) unmark();
  };
  const capture = { capture: true, passive: true };
  return together(
    listen<PointerEvent>(window, ["pointerdown", "pointerup"], onPointer, capture),
    listen<MouseEvent>(window, ["mousedown", "click"], onMouse, capture),
    listen<KeyboardEvent>(window, "keydown", onKey, capture),
    unmark,
  );
}
