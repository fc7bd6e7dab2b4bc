import { listen, together } from "@/lib/listen";
import { hasMouse } from "../window";
import { focusedElement, isTextField } from "./focus";

/** Keys that lead somewhere. All others write, or press what has the focus. */
const LEADING_KEY = /^(Tab|Escape|Arrow|Home|End|Page|ContextMenu|F10)/;
/** A label, or the app itself, passes a press on within this time, as a click without a count. */
const PASSED_ON_WITHIN_MS = 300;

/** A screen reader, or a key, has pressed a control, and nothing has been typed since. */
let pressedWithoutPointer = false;

/**
 * Keys or a screen reader lead, neither a finger nor a mouse: what opens gives the focus to its first control, and
 * what has the focus is kept in view.
 */
export const keysLead = (): boolean => document.documentElement.dataset.pointer === undefined;

/** The same, but only once something was pressed on this page: until then, nobody knows who will lead. */
export const keysLeadNow = (): boolean => keysLead() && navigator.userActivation?.hasBeenActive !== false;

/** A finger or a pen leads, neither a mouse nor keys. */
export const fingerLeads = (): boolean => !keysLead() && document.documentElement.dataset.pointer !== "mouse";

/** Somebody writes in a text field. What arrives by itself leaves the focus there. */
export const isWriting = (): boolean => isTextField(focusedElement()) && !pressedWithoutPointer;

/** The same with a finger: if the field lost the focus, the soft keyboard would go. */
export const fingerWrites = (): boolean => isTextField(focusedElement()) && fingerLeads();

/** On a Linux phone Firefox claims a mouse, and denies the very touch screen that a finger has pressed. */
const isMistakenForDesk = () =>
  document.documentElement.dataset.pointer === "touch" && !matchMedia("(any-pointer: coarse)").matches;

/** With a mouse one types at once. Elsewhere a field that takes the focus unasked covers half the screen with keys. */
export const typesAtOnce = (): boolean => hasMouse.getSnapshot() && !isMistakenForDesk();

/** Calls the listener at each press and key, and where a text is dictated. Returns a function that ends it. */
export const onAnyInput = (listener: () => void): (() => void) =>
  listen(window, ["pointerdown", "click", "keydown", "beforeinput"], listener, {
    capture: true,
    passive: true,
  });

const isAndroid = () => navigator.userAgent.includes("Android");
const isIPhone = () => CSS.supports("-webkit-touch-callout", "none");

/**
 * Whether the browser made the press up for a screen reader. Such a pointer has next to no size; but on Android a
 * finger may have none either, and the made-up one is a mouse that doesn't press.
 */
function isMadeUp({ pointerType, width, height, pressure }: PointerEvent): boolean {
  return isAndroid() ? pointerType === "mouse" && pressure === 0 : width < 1 && height < 1;
}

/**
 * Follows who leads, for the answers above. The page has `data-pointer` from a press until a key leads somewhere, or a
 * screen reader presses; stylesheets draw no focus ring then. The browser's own rule isn't enough: it counts typing,
 * also on a phone's keyboard, as moving by keys, and doesn't notice a press that leaves the focus in the field. Returns
 * a function that ends it.
 */
export function followWhoLeads(): () => void {
  const { dataset } = document.documentElement;
  let lastPointer = Number.NEGATIVE_INFINITY;
  const unmark = () => void delete dataset.pointer;
  const lead = (pointer: string) => {
    dataset.pointer = pointer;
    pressedWithoutPointer = false;
  };
  const followMadeUp = () => {
    unmark();
    pressedWithoutPointer = true;
  };
  const onPointer = (event: PointerEvent) => {
    lastPointer = event.timeStamp;
    if (event.type === "pointerup") return;
    if (isMadeUp(event)) followMadeUp();
    else lead(event.pointerType);
  };
  // Only an iPhone makes touches up too. An Android tablet may ask for pages as a desk does, and not say what it is.
  const onTouch = () => void (isIPhone() || lead("touch"));
  // The presses of the mouse, which `detail` counts, are none when a made-up button goes down. Chromium counts one for
  // the click after that.
  const onMouse = ({ type, detail, timeStamp }: MouseEvent) => {
    if (detail > 0) lastPointer = timeStamp;
    else if (type === "mousedown" || timeStamp - lastPointer > PASSED_ON_WITHIN_MS) followMadeUp();
  };
  const onKey = ({ key }: KeyboardEvent) => {
    pressedWithoutPointer = false;
    if (LEADING_KEY.test(key)) unmark();
  };
  const capture = { capture: true, passive: true };
  return together(
    listen<PointerEvent>(window, ["pointerdown", "pointerup"], onPointer, capture),
    listen(window, "touchstart", onTouch, capture),
    listen<MouseEvent>(window, ["mousedown", "click"], onMouse, capture),
    listen<KeyboardEvent>(window, "keydown", onKey, capture),
    unmark,
  );
}
