import { listen, together } from "@/lib/listen";
import { monotonicNow, nextFrame } from "../idle";
import { isTextField } from "./focus";

/** From the end of a tap to the next press. Whoever presses later has seen what the tap changed. */
const DOUBLE_TAP_MS = 350;
/** The same at a control that keeps its taps. */
const KEPT_MS = 900;
/** From when a question shows until somebody can have read it. */
const READ_MS = 900;
/** How far apart the two taps of a double tap may land. */
const SLOP = 32;
/** A mouse that isn't being moved stays this close. */
const MOUSE_SLOP = 8;

const RIGHT_BUTTON = 2;
const CONTROLS = "a[href], button, input, textarea, select, label, [tabindex], [contenteditable]";

interface Tap {
  place: MouseEvent;
  control: Element;
  meaning: string;
  keeps: boolean;
  /** A press at the same place before this time belongs to the tap. */
  until: number;
  /** Whether a press was held back since. */
  repeated: boolean;
}

function controlOf(target: EventTarget | null): Element {
  const control = (target as Element | null)?.closest?.(CONTROLS) ?? document.documentElement;
  return (control instanceof HTMLLabelElement && control.control) || control;
}

/** What a tap on the control does now, as far as the control says so. One that gets every tap means the same throughout. */
function meaningOf(control: Element): string {
  if (control.closest("[data-every-tap]")) return "";
  const text = control.matches("button, a, [role=button]") && control.textContent;
  return [control.getAttribute("aria-label"), control.getAttribute("aria-expanded"), text].join("\n");
}

const isNear = (place: MouseEvent | null, { clientX, clientY }: MouseEvent, slop: number) =>
  place !== null && Math.hypot(clientX - place.clientX, clientY - place.clientY) <= slop;

let readAt = 0;

/**
 * For a question that comes up. Whoever presses again because nothing seemed to happen hasn't read it yet: until then
 * no press where the last one was answers it, nor the same key again.
 */
export function awaitReading(): void {
  const begin = () => {
    readAt = monotonicNow() + READ_MS;
  };
  begin();
  // A busy page shows it late.
  nextFrame(begin);
}

/**
 * A tap may move something else under the finger, or change what the control does. The second tap of a double tap
 * therefore acts only on the same control, and only while its label and text are the same. With a mouse, whose pointer
 * is exact, that goes for the browser's own double clicks.
 *
 * Three attributes, on a control or around it, say more:
 * - `data-every-tap`: it goes through several values, so each tap counts although the label changes.
 * - `data-one-tap`: it makes something new each time, so a double tap counts once.
 * - `data-keeps-taps`: a wrong tap here would cost more. Until somebody has paused for longer, taps at the same place
 *   press this control again, or nothing if its meaning has changed.
 *
 * Returns a function that ends the rule.
 */
export function holdRepeatedTaps(): () => void {
  /** The last one that was heard. */
  let last: Tap | null = null;
  /** Where the last press was, also a long one, which no click follows. */
  let pressed: PointerEvent | null = null;
  /** Whether this press comes before a question can have been read. */
  let unread = false;
  /** Whether it may be the second of a double tap. */
  let again = false;
  let byMouse = false;
  /** When the finger came or left, as the event says: a busy page gets it late. */
  let now = 0;
  let lastKey = "";

  const onPointer = (event: PointerEvent) => {
    if (!event.isPrimary) return;
    now = event.timeStamp;
    byMouse = event.pointerType === "mouse";
    if (event.type === "pointerdown") {
      unread = now < readAt && isNear(pressed, event, byMouse ? MOUSE_SLOP : SLOP);
      // Whoever presses elsewhere has read the question.
      if (!unread) readAt = 0;
      again = !byMouse && last !== null && now < last.until && isNear(last.place, event, SLOP);
    }
    pressed = event;
  };
  const onMouse = (event: MouseEvent) => {
    // A click without a count comes from the keyboard, a screen reader or the app itself.
    if (event.type === "contextmenu" ? event.button !== RIGHT_BUTTON : event.detail === 0) return;
    // The browser counts on for as long as somebody clicks, also while no click is heard.
    if (byMouse && event.type === "mousedown" && event.detail > 1 && last)
      again = !last.repeated || now < last.until;
    const control = controlOf(event.target);
    const meaning = meaningOf(control);
    const same = control === last?.control && meaning === last.meaning && !control.closest("[data-one-tap]");
    if (!(unread || again) || same) {
      if (event.type === "mousedown") return;
      const keeps = control.closest("[data-keeps-taps]") !== null;
      const until = now + (keeps ? KEPT_MS : DOUBLE_TAP_MS);
      last = { place: event, control, meaning, keeps, until, repeated: false };
      return;
    }
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!last) return;
    last.repeated = true;
    if (event.type !== "click" || !again || !last.keeps) return;
    last.until = now + KEPT_MS;
    if (meaningOf(last.control) === last.meaning)
      last.control.dispatchEvent(new PointerEvent("click", event));
  };
  const onKey = (event: KeyboardEvent) => {
    const { key, timeStamp } = event;
    const presses = (key === "Enter" || key === " ") && !isTextField(event.target as HTMLElement);
    if (presses && key === lastKey && timeStamp < readAt) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
    lastKey = key;
  };
  const capture = { capture: true };
  return together(
    listen(window, ["pointerdown", "pointerup"], onPointer, capture),
    listen(window, ["mousedown", "click", "contextmenu"], onMouse, capture),
    listen(window, "keydown", onKey, capture),
  );
}
