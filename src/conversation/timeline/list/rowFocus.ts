import { spacing } from "@/design/theme/tokens";
import { listen, together } from "@/lib/listen";
import { focusedElement } from "@/platform/input/focus";
import { keysLead } from "@/platform/input/whoLeads";
import { pageStep, pageTarget } from "../../shared/pageKeys";
import type { TimelineListHandle } from "./listTypes";

const TAB_STOPS = ':is(a[href], button, [tabindex]):not([tabindex="-1"], [inert] *)';

/** A row of which less is in sight, about a line, can't be read. */
const READABLE_PX = 40;

export interface RowFocusOptions {
  scroller: HTMLElement;
  /** Stands between two empty tab stops, the gates. */
  rows: HTMLElement;
  list: TimelineListHandle;
  keys(): readonly string[];
  /** The heights hidden under the header and the dock. */
  insets(): { top: number; bottom: number };
  /** Keeps this row mounted wherever the window goes; with `now` it is there when the call returns. */
  keep(key: string, now: boolean): void;
}

/**
 * The keyboard's way through the rows: arrows, Home and End go from row to row, Page Up and Page Down as far as nothing
 * is skipped. Tab goes through the controls of one row and then leaves the list, however long it is.
 */
export function attachRowFocus({ scroller, rows, list, keys, insets, keep }: RowFocusOptions) {
  const gates = [rows.previousElementSibling, rows.nextElementSibling] as HTMLElement[];
  /** The row that has or had the focus, and the rows as they were when it got it or one was pressed last. */
  let current: { key: string; among: readonly string[] } | null = null;
  let leaving = false;

  const mountedRows = () => [...rows.children] as HTMLElement[];
  const rowOf = (target: EventTarget | null) => mountedRows().find((row) => row.contains(target as Node));

  const margins = () => ({ top: insets().top + spacing.sm, bottom: insets().bottom + spacing.sm });
  const reveal = (index: number) => list.revealItem(index, margins());

  /** The wheel may have left the row behind, and nobody should act on what they can't see. */
  function revealHidden(row: HTMLElement) {
    const index = keys().indexOf(row.dataset.key ?? "");
    const hidden = Math.abs(list.wayToItem(index, insets()));
    if (hidden > 0 && row.offsetHeight - hidden < READABLE_PX) reveal(index);
  }

  /** The view has yet to follow, by `reveal`. */
  function focusRow(index: number): boolean {
    const key = keys()[index];
    if (key === undefined) return false;
    keep(key, true);
    const body = mountedRows().find((row) => row.dataset.key === key)?.lastElementChild;
    body?.querySelector<HTMLElement>(TAB_STOPS)?.focus({ preventScroll: true });
    return true;
  }

  function enter() {
    if (leaving) return;
    const { first, last } = list.visibleRange();
    const known = current ? keys().indexOf(current.key) : -1;
    let index = known >= first && known <= last ? known : last;
    while (index !== known && index > first && list.wayToItem(index, margins()) > spacing.sm + 1) index -= 1;
    focusRow(index);
    const row = rowOf(focusedElement());
    if (row) revealHidden(row);
  }

  /** False when the browser should scroll by itself. */
  function turnPage(step: 1 | -1): boolean {
    const { top, bottom } = margins();
    const { first, last } = list.visibleRange();
    const { index, way } = pageTarget(step, {
      edge: step < 0 ? first : last,
      page: scroller.clientHeight - top - bottom,
      wayTo: (at) => (list.itemLayout(at) ? list.wayToItem(at, margins()) : null),
    });
    focusRow(index);
    if (way !== undefined) reveal(index);
    return way !== undefined;
  }

  /** The browser then goes on from the gate. */
  function leaveAtEdge(row: HTMLElement, { target, shiftKey }: KeyboardEvent) {
    if ([...row.querySelectorAll(TAB_STOPS)].at(shiftKey ? 0 : -1) !== target) return;
    leaving = true;
    gates[shiftKey ? 0 : 1]?.focus({ preventScroll: true });
    leaving = false;
  }

  function onKeyDown(event: KeyboardEvent) {
    const row = rowOf(event.target);
    if (!row || event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey) return;
    if (event.key === "Tab") return leaveAtEdge(row, event);
    const step = pageStep(event.key);
    if (step) return turnPage(step) ? event.preventDefault() : undefined;
    const at = keys().indexOf(row.dataset.key ?? "");
    if (["Enter", " ", "ContextMenu"].includes(event.key)) revealHidden(row);
    const next = { ArrowUp: at - 1, ArrowDown: at + 1, Home: 0, End: keys().length - 1 }[event.key];
    if (next === undefined || !focusRow(next)) return;
    event.preventDefault();
    reveal(next);
  }

  function onFocusIn({ target }: FocusEvent) {
    const key = rowOf(target)?.dataset.key;
    if (key === undefined) return;
    // A preview gives the focus back to its row when the combined message may have come already.
    if (current?.key !== key) current = { key, among: keys() };
    keep(key, false);
  }

  function notePress() {
    if (current) current.among = keys();
  }

  return {
    /**
     * When the focused row has gone, the focus passes to the newest one if that has come meanwhile, as a combined
     * message does, else to the first of those after it that is left.
     */
    onRowsChanged() {
      if (!current) return;
      const { key, among } = current;
      const rows = keys();
      if (rows.includes(key)) return;
      current = null;
      if (focusedElement()) return;
      const newest = rows.length - 1;
      const follower = among.slice(among.indexOf(key)).find((other) => rows.includes(other));
      const next = follower && among.includes(rows[newest] ?? "") ? rows.indexOf(follower) : newest;
      void Promise.resolve().then(() => focusRow(next) && keysLead() && reveal(next));
    },
    dispose: together(
      listen(rows, ["keydown", "click"], notePress),
      listen(rows, "keydown", onKeyDown),
      listen(rows, "focusin", onFocusIn),
      ...gates.map((gate) => listen(gate, "focus", enter)),
    ),
  };
}
