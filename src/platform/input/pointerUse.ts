import { listen, together } from "@/lib/listen";
import { focusedElement, isTextField } from "./focus";

/** Keys that lead somewhere even from a text field, where all others only write. */
const LEADING_KEY = /^(Tab|Escape|Arrow)/;

/** Whether the person presses with a finger or a mouse, rather than by keys. */
export const isPointerInUse = (): boolean => document.documentElement.hasAttribute("data-pointer");

let byPointer = true;

/** Whether the last press was that of a finger or a mouse, not of a key or a screen reader. */
export const wasPointerPress = (): boolean => byPointer;

/**
 * The browser makes up a whole press for a screen reader: the pointer has no size, or the presses of the mouse,
 * which `detail` counts, are none.
 */
function followPresses(): () => void {
  const capture = { capture: true, passive: true };
  return together(
    listen<PointerEvent>(
      window,
      "pointerdown",
      ({ width, height }) => (byPointer = width > 0 || height > 0),
      capture,
    ),
    listen<MouseEvent>(window, ["mousedown", "click"], ({ detail }) => (byPointer &&= detail > 0), capture),
    listen(window, "keydown", () => (byPointer = false), capture),
  );
}

/**
 * Marks the page with `data-pointer` from a press until a key does more than write; stylesheets draw no focus ring
 * then. The browser's own rule isn't enough: it counts typing, also on a phone's keyboard, as moving by keys,
 * and doesn't notice a press that leaves the focus in the field. Returns a function that ends it.
 */
export function markPointerUse(): () => void {
  const root = document.documentElement;
  const mark = (marked: boolean) => root.toggleAttribute("data-pointer", marked);
  const capture = { capture: true, passive: true };
  const onKey = ({ key }: KeyboardEvent) => {
    if (!isTextField(focusedElement()) || LEADING_KEY.test(key)) mark(false);
  };
  return together(
    listen(window, "pointerdown", () => mark(true), capture),
    listen<KeyboardEvent>(window, "keydown", onKey, capture),
    followPresses(),
    () => mark(false),
  );
}
