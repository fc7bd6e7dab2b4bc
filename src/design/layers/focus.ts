import { focusedElement } from "@/platform/input/focus";

const CONTROLS = "button, a[href], input, textarea, select, [contenteditable], [tabindex]";

/** A pane without controls is a stop itself, so that the arrow keys can scroll it. */
function isScrolledByKeys(pane: HTMLElement): boolean {
  return pane.scrollHeight > pane.clientHeight && !pane.querySelector(CONTROLS);
}

/** What the Tab key reaches inside an element, in order. */
export function tabStops(container: Element): HTMLElement[] {
  return [...container.querySelectorAll<HTMLElement>(`${CONTROLS}, .scroll-y`)].filter(
    (control) =>
      (control.matches(CONTROLS)
        ? control.tabIndex >= 0 || control.isContentEditable
        : isScrolledByKeys(control)) &&
      !control.matches(":disabled, [inert], [inert] *") &&
      control.getClientRects().length > 0,
  );
}

/** Moves the focus one stop on or back, round the ends; from outside it enters at the nearer end. */
export function focusNeighbour(stops: readonly HTMLElement[], step: 1 | -1): void {
  const focused = focusedElement();
  const index = focused ? stops.indexOf(focused) : -1;
  const from = index < 0 && step < 0 ? 0 : index;
  stops.at((from + step) % stops.length)?.focus();
}

/** Keeps the Tab key inside: where the browser would leave the container, the focus goes round instead. */
export function trapTab(container: Element, event: KeyboardEvent): void {
  const stops = tabStops(container);
  const focused = focusedElement();
  const last = event.shiftKey ? stops[0] : stops.at(-1);
  const towardsLast = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  if (last && focused && container.contains(focused) && focused.compareDocumentPosition(last) & towardsLast)
    return;
  event.preventDefault();
  focusNeighbour(stops, event.shiftKey ? -1 : 1);
}
