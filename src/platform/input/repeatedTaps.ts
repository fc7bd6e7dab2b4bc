import { listen, together } from "@/lib/listen";

/** From the end of one tap to the next press. An impatient finger is slower than a double tap. */
const REPEATS_WITHIN_MS = 850;
/** Two taps this close are always meant for the same place, and farther than the second distance never. */
const NEAR = 12;
const FAR = 44;

const RIGHT_BUTTON = 2;
const CONTROLS = "a[href], button, input, textarea, select, label, [tabindex], [contenteditable]";

interface Tap {
  x: number;
  y: number;
  control: Element;
  meaning: string;
  box: DOMRect;
  /** When it clicked; a press that scrolls never does. */
  endedAt: number;
}

function controlOf(target: EventTarget | null): Element {
  const control = (target as Element).closest?.(CONTROLS) ?? document.documentElement;
  return (control instanceof HTMLLabelElement && control.control) || control;
}

/** What a tap on the control does now, as far as the control says so. */
function meaningOf(control: Element): string {
  const text = control.matches("button, a, [role=button]") && control.textContent;
  return [control.getAttribute("aria-label"), control.getAttribute("aria-expanded"), text].join("\n");
}

function describe({ target, clientX: x, clientY: y }: MouseEvent): Tap {
  const control = controlOf(target);
  const box = control.getBoundingClientRect();
  return { x, y, control, meaning: meaningOf(control), box, endedAt: Number.NEGATIVE_INFINITY };
}

function isAgain({ x, y, box, endedAt }: Tap, { clientX, clientY, timeStamp }: MouseEvent): boolean {
  if (timeStamp - endedAt > REPEATS_WITHIN_MS) return false;
  const distance = Math.hypot(clientX - x, clientY - y);
  const inBox = clientX >= box.left && clientX <= box.right && clientY >= box.top && clientY <= box.bottom;
  return distance <= NEAR || (distance <= FAR && inBox);
}

/**
 * A tap may move something else under the finger, or change what the control does. Another tap that follows at the
 * same place therefore acts only on the same control, and only while its label and text are the same. With a mouse,
 * whose pointer is exact, that goes for the browser's own double clicks.
 *
 * A control in an element marked `data-every-tap` gets all taps of such a row: it steps or toggles, so that its
 * label changes with each, or it opens something over itself that another tap closes.
 *
 * Returns a function that ends the rule.
 */
export function holdRepeatedTaps(): () => void {
  let first: Tap | null = null;
  let again = false;
  let byMouse = false;

  const begin = (press: MouseEvent, repeats: boolean) => {
    again = first !== null && repeats;
    if (!again) first = describe(press);
  };
  const onPointerDown = (down: PointerEvent) => {
    if (!down.isPrimary) return;
    byMouse = down.pointerType === "mouse";
    if (!byMouse) begin(down, first !== null && isAgain(first, down));
  };
  const onMouse = (event: MouseEvent) => {
    // A click without a count comes from the keyboard, a screen reader or the app itself.
    const isMenu = event.type === "contextmenu";
    if (isMenu ? !byMouse || event.button !== RIGHT_BUTTON : event.detail === 0) return;
    if (byMouse && event.type === "mousedown") begin(event, event.detail > 1);
    if (!first) return;
    const { control, meaning } = first;
    if (event.type === "click") first.endedAt = event.timeStamp;
    const getsAll = control.closest("[data-every-tap]") !== null;
    if (!again || (control === controlOf(event.target) && (getsAll || meaning === meaningOf(control))))
      return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (getsAll && event.type === "click") (control as HTMLElement).click();
  };
  /** Whoever types or scrolls between two taps means each of them. */
  const forget = () => {
    first = null;
  };
  const capture = { capture: true };
  return together(
    listen(window, "pointerdown", onPointerDown, capture),
    listen(window, ["mousedown", "click", "contextmenu"], onMouse, capture),
    listen(window, ["keydown", "pointercancel"], forget, capture),
  );
}
