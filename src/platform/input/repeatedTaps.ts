import { listen, together } from "@/lib/listen";

/** From the end of one tap to the next press. An impatient finger is slower than a double tap. */
const REPEATS_WITHIN_MS = 850;
/** From the last tap that did something. Whoever still taps then has seen what is there, and means it. */
const SPARES_FOR_MS = 2000;
/** Two taps this close are meant for the same control, and farther than the second distance never. */
const NEAR = 12;
const FAR = 44;

const RIGHT_BUTTON = 2;
const CONTROLS = "a[href], button, input, textarea, select, label, [tabindex], [contenteditable]";
const BUTTONS = "button, a, [role=button]";

/** Where it looks for other controls around a finger. Few controls are narrower than these steps, and few links lower. */
const STEPS_X = [-40, 0, 40];
const STEPS_Y = [-40, -20, 0, 20, 40];

/** Stands for the control where there is none. */
const NOTHING = document.documentElement;

interface Look {
  meaning: string;
  box: DOMRect;
}

interface Tap extends Look {
  x: number;
  y: number;
  control: Element;
  /** What else the finger could have hit, before the tap changed anything. */
  around: Map<Element, Look>;
  /** When it clicked; a press that scrolls never does. */
  endedAt: number;
  actedAt: number;
}

function controlOf(target: EventTarget | null): Element {
  const control = (target as Element | null)?.closest?.(CONTROLS) ?? NOTHING;
  return (control instanceof HTMLLabelElement && control.control) || control;
}

/** What a tap on the control does now, as far as the control says so. */
function meaningOf(control: Element): string {
  const text = control.matches(BUTTONS) && control.textContent;
  return [control.getAttribute("aria-label"), control.getAttribute("aria-expanded"), text].join("\n");
}

const lookOf = (control: Element): Look => ({
  meaning: meaningOf(control),
  box: control.getBoundingClientRect(),
});

function describe({ target, clientX: x, clientY: y }: MouseEvent): Tap {
  const control = controlOf(target);
  const never = Number.NEGATIVE_INFINITY;
  return { x, y, control, ...lookOf(control), around: new Map(), endedAt: never, actedAt: never };
}

function lookAround({ x, y, control, around }: Tap): void {
  for (const dx of STEPS_X) {
    for (const dy of STEPS_Y) {
      const other = controlOf(document.elementFromPoint(x + dx, y + dy));
      if (other !== NOTHING && other !== control && !around.has(other)) around.set(other, lookOf(other));
    }
  }
}

/** Whether the control stood there at the first tap, which then only missed it. */
function wasMissed({ around }: Tap, control: Element): boolean {
  const [then, now] = [around.get(control), lookOf(control)];
  if (!then || then.meaning !== now.meaning) return false;
  return Math.hypot(now.box.x - then.box.x, now.box.y - then.box.y) <= NEAR;
}

function isAgain(first: Tap, { target, clientX, clientY, timeStamp }: MouseEvent): boolean {
  const { x, y, control, box, endedAt, actedAt } = first;
  if (timeStamp - endedAt > REPEATS_WITHIN_MS || timeStamp - actedAt > SPARES_FOR_MS) return false;
  const distance = Math.hypot(clientX - x, clientY - y);
  if (distance > FAR) return false;
  if (distance <= NEAR && control.matches(BUTTONS)) return true;
  const inBox = clientX >= box.left && clientX <= box.right && clientY >= box.top && clientY <= box.bottom;
  return (distance <= NEAR || inBox) && !wasMissed(first, controlOf(target));
}

/**
 * A tap may move something else under the finger, or change what the control does. Another tap that follows at the
 * same place therefore acts only on the same control, or on one that the first tap missed, and only while its label
 * and text are the same. With a mouse, whose pointer is exact, that goes for the browser's own double clicks.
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
  const onPointerUp = (up: PointerEvent) => {
    if (up.isPrimary && !byMouse && !again && first) lookAround(first);
  };
  const onMouse = (event: MouseEvent) => {
    // A click without a count comes from the keyboard, a screen reader or the app itself.
    const isMenu = event.type === "contextmenu";
    if (isMenu ? !byMouse || event.button !== RIGHT_BUTTON : event.detail === 0) return;
    if (byMouse && event.type === "mousedown") begin(event, event.detail > 1);
    if (!first) return;
    const { control, meaning } = first;
    const getsAll = control.closest("[data-every-tap]") !== null;
    const acts =
      !again || (control === controlOf(event.target) && (getsAll || meaning === meaningOf(control)));
    if (event.type === "click") {
      first.endedAt = event.timeStamp;
      if (acts || getsAll) first.actedAt = event.timeStamp;
    }
    if (acts) return;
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
    listen(window, "pointerup", onPointerUp, capture),
    listen(window, ["mousedown", "click", "contextmenu"], onMouse, capture),
    listen(window, ["keydown", "pointercancel"], forget, capture),
  );
}
