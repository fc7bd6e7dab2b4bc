import { listen, together } from "@/lib/listen";
import { isTextField } from "./focus";

/** Generous, because a busy page gets its scroll events late, and handling a tap too many here does no harm. */
const GLIDES_ON_MS = 300;
const TAP_SLOP = 10;
const CLICK_FOLLOWS_WITHIN_MS = 400;

/** Does what the browser does with a tap on a field: the caret goes to the finger, and the keyboard comes. */
function focusAt(field: HTMLElement, { clientX, clientY }: Touch): void {
  field.focus({ preventScroll: true });
  const caret = document.caretPositionFromPoint?.(clientX, clientY);
  if (caret && field.isContentEditable && field.contains(caret.offsetNode)) {
    document.getSelection()?.collapse(caret.offsetNode, caret.offset);
  }
}

/**
 * While a list glides, browsers take the next tap for "stop" wherever it lands, and send no click. This sends
 * it, unless the tap is inside the list. It does so in the task of the release, where pickers, copying and the
 * keyboard are allowed. Returns a function that ends it.
 */
export function clickWhileGliding(): () => void {
  /** All around the place from which the browser took the last finger to scroll by it. */
  let dragged: EventTarget[] = [];
  const scrolledAt = new Map<Node, number>();
  const onCancel = (event: Event) => {
    dragged = event.composedPath();
  };
  // The app scrolls too, and no tap ends that.
  const onScroll = ({ target, timeStamp }: Event) => {
    if (target && dragged.includes(target)) scrolledAt.set(target as Node, timeStamp);
  };

  function isOutsideGliding(target: Node, since: number): boolean {
    const lists = [...scrolledAt].flatMap(([list, time]) => (time < since ? [] : [list]));
    return lists.length > 0 && !lists.some((list) => list.contains(target));
  }

  /** A tap has ended it. */
  function forgetGlide() {
    dragged = [];
    scrolledAt.clear();
  }

  let stopFollowing = () => {};
  const onTouchStart = (start: TouchEvent) => {
    stopFollowing();
    const [finger] = start.touches;
    if (!finger || start.touches.length > 1) return;
    const onEnd = (end: TouchEvent) => {
      stopFollowing();
      const [lifted] = end.changedTouches;
      const target = end.target as HTMLElement;
      if (end.type === "touchcancel" || !lifted || !target.isConnected) return;
      const { clientX, clientY } = lifted;
      if (Math.hypot(clientX - finger.clientX, clientY - finger.clientY) > TAP_SLOP) return;
      const outside = isOutsideGliding(target, start.timeStamp - GLIDES_ON_MS);
      forgetGlide();
      if (!outside) return;
      const field = target.closest<HTMLElement>("input, textarea, [contenteditable]");
      if (isTextField(field)) return focusAt(field, lifted);
      if (end.cancelable) end.preventDefault();
      const init = { bubbles: true, cancelable: true, composed: true, view: window, detail: 1 };
      const place = { clientX, clientY, pointerType: "touch", isPrimary: true };
      target.dispatchEvent(new PointerEvent("click", { ...init, ...place }));
      // Some browsers send theirs all the same, to whatever the first one has opened there.
      const swallow = (event: MouseEvent) => {
        if (!event.isTrusted || event.timeStamp - end.timeStamp > CLICK_FOLLOWS_WITHIN_MS) return;
        event.preventDefault();
        event.stopImmediatePropagation();
      };
      stopFollowing = listen(window, ["mousedown", "click"], swallow, { capture: true });
    };
    stopFollowing = listen(window, ["touchend", "touchcancel"], onEnd, { capture: true, passive: false });
  };
  return together(
    listen(window, "pointercancel", onCancel, { capture: true }),
    listen(window, "scroll", onScroll, { capture: true, passive: true }),
    listen(window, "touchstart", onTouchStart, { capture: true, passive: true }),
    () => stopFollowing(),
  );
}
