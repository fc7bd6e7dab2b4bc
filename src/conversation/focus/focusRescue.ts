import { tabStops } from "@/design/layers/focus";
import { listen, together } from "@/lib/listen";
import { nextFrame } from "@/platform/idle";
import { focusedElement, observeReachability } from "@/platform/input/focus";
import { keysLead } from "@/platform/input/whoLeads";
import { frameElement } from "@/platform/window";

const FOCUS_VIEW = "[data-focus-view]";

const isReachable = (element: Element | null | undefined) =>
  Boolean(element?.isConnected && !element.closest("[inert]"));

const rowsOf = (viewport: Element) =>
  [...viewport.querySelectorAll("[data-key]")].flatMap((row) => row.lastElementChild ?? []);

const stopOf = (row: Element | null | undefined) => (row ? tabStops(row)[0] : undefined);

/**
 * For the box that holds the timeline and the focus views. Whoever works in it by keyboard is led into a focus view
 * that opens, to a neighbour of a control that goes, and afterwards back to the message over which the view lay.
 * `goToRow` brings one that is far away, and focuses it. Returns a function that ends it.
 */
export function rescueKeyboardFocus(viewport: HTMLElement, goToRow: (id: string) => boolean): () => void {
  let inTimeline: HTMLElement | undefined;
  /** The row that was last worked in, as a selection swaps its controls for a checkbox, and back; then the next ones and those before. */
  let nearRows: Element[] = [];
  /** The control last focused in a focus view, then its neighbours. */
  let inView: (HTMLElement | undefined)[] = [];
  /** The timeline's row under the focus view. */
  let rowBeneath: string | undefined;
  /** Keys or a screen reader began the selection whose bar is shown. They are led on when it goes. */
  let ledToBar = false;
  let cancelRescue = () => {};

  function remember(control: HTMLElement) {
    if (!control.matches(":focus-visible")) return;
    const view = control.closest(FOCUS_VIEW);
    const stops = view ? tabStops(view) : [];
    const index = stops.indexOf(control);
    if (view) inView = [control, stops[index + 1], stops[index - 1]];
    else inTimeline = control;
    const rows = rowsOf(viewport);
    const at = rows.findIndex((row) => row.contains(control));
    if (at >= 0) nearRows = [...rows.slice(at), ...rows.slice(0, at).reverse()];
  }

  function forget() {
    inTimeline = undefined;
    nearRows = [];
    inView = [];
  }

  /** False if the row isn't loaded, or has no control. */
  function returnToRow(key: string): boolean {
    const row = viewport.querySelector(`[data-key="${key}"]`)?.lastElementChild;
    if (!row) return goToRow(key);
    const control = [inTimeline, stopOf(row)].find((stop) => isReachable(stop) && row.contains(stop ?? null));
    control?.focus({ preventScroll: true });
    control?.scrollIntoView({ block: "nearest" });
    return control !== undefined;
  }

  const rescue = () => {
    const view = viewport.querySelector<HTMLElement>(FOCUS_VIEW);
    const left = view ? undefined : rowBeneath;
    rowBeneath = view?.closest<HTMLElement>("[data-row-beneath]")?.dataset.rowBeneath;
    const bar = viewport.querySelector<HTMLElement>("[data-takes-focus]");
    const leftBar = ledToBar && !bar && keysLead();
    ledToBar &&= bar !== null;
    const focused = focusedElement();
    if (isReachable(focused)) {
      // Its neighbours may be others by now.
      if (focused && focused === inView[0]) remember(focused);
      return;
    }
    if (!inTimeline && inView.length === 0) {
      // The selection's bar takes the composer's place, and its focus with it.
      if (bar) ledToBar = keysLead();
      if (!leftBar) return bar?.focus({ preventScroll: true });
    }
    if (left && returnToRow(left)) return;
    const rows = [...nearRows, ...rowsOf(viewport).slice(-1)];
    const candidates = view ? [...inView, view] : [inTimeline, ...rows.map(stopOf)];
    candidates.find(isReachable)?.focus({ preventScroll: true });
  };

  // A frame later: the composer, a menu or the timeline may move the focus by themselves.
  const rescueSoon = () => {
    cancelRescue();
    cancelRescue = nextFrame(rescue);
  };

  return together(
    listen(viewport, "focusin", ({ target }) => remember(target as HTMLElement)),
    listen(viewport.ownerDocument, "pointerdown", forget, { capture: true }),
    observeReachability(viewport, rescueSoon),
    // A sheet can't give the focus back to a control that went while it was open.
    observeReachability(frameElement() ?? viewport, rescueSoon, { subtree: false }),
    () => cancelRescue(),
  );
}
