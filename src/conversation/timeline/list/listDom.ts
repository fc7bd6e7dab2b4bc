import { nextFrame } from "@/platform/idle";
import { laidOutHeight, watchSizes } from "@/platform/measure";
import type { ListGeometry } from "./geometry";

export interface ListElements {
  scroller: HTMLElement;
  /** The scroller's one child; it holds the other three. */
  content: HTMLElement;
  header: HTMLElement;
  /** Its children are the mounted rows, each with its `data-key`; a row's last child is its body. */
  rows: HTMLElement;
  footer: HTMLElement;
}

/** All that the list reads from and writes to its elements. */
export function createListDom(elements: ListElements, geometry: ListGeometry, onResize: () => void) {
  const { scroller, content, header, rows, footer } = elements;
  const { table, frame } = geometry;
  const sizes = watchSizes(onResize);
  for (const element of [scroller, header, footer]) sizes.observe(element);
  /** The mounted rows, with the top that each was last given. */
  const mounted = new Map<HTMLElement, { key: string; top?: number }>();
  let rowsHeight: number | undefined;
  let top = 0;
  let shift = 0;

  const maxTop = () => scroller.scrollHeight - scroller.clientHeight;
  // Safari reports positions beyond both ends while the list bounces.
  const readTop = () => Math.max(0, Math.min(scroller.scrollTop, maxTop()));

  function setShift(next: number) {
    if (Math.abs(next - shift) < 0.01) return;
    shift = next;
    content.style.marginTop = shift === 0 ? "" : `${-shift}px`;
  }

  return {
    offset: () => top + shift,
    mountedKeys: () => new Set([...mounted.values()].map(({ key }) => key)),

    /** Whether somebody else has scrolled since the last look. Being pushed up by a shorter content doesn't count. */
    takeForeignScroll(): boolean {
      const before = top;
      top = readTop();
      return top !== before && before <= maxTop();
    },

    /** An observer reports an error when it is given an element during its own notice, hence `duringNotice`. */
    adoptRows(duringNotice: boolean) {
      for (const row of mounted.keys()) {
        if (row.parentElement === rows) continue;
        mounted.delete(row);
        sizes.unobserve(row);
      }
      for (const row of rows.children as Iterable<HTMLElement>) {
        if (mounted.has(row)) continue;
        mounted.set(row, { key: row.dataset.key ?? "" });
        if (duringNotice) nextFrame(() => mounted.has(row) && sizes.observe(row));
        else sizes.observe(row);
      }
    },

    measure() {
      frame.viewport = laidOutHeight(scroller);
      frame.header = laidOutHeight(header);
      frame.footer = laidOutHeight(footer);
      for (const [row, { key }] of mounted) {
        const height = laidOutHeight(row);
        if (height === table.sizeOf(key)?.height) continue;
        table.setSize(key, { height, lead: height - laidOutHeight(row.lastElementChild ?? row) });
      }
    },

    /** Rows are out of the flow, so that mounting and removing them never changes the scrolled height by itself. */
    placeRows() {
      for (const [row, known] of mounted) {
        const rowTop = table.topOf(table.indexOf(known.key));
        if (rowTop !== known.top) row.style.top = `${rowTop}px`;
        known.top = rowTop;
      }
      if (rowsHeight !== table.total()) rows.style.height = `${table.total()}px`;
      rowsHeight = table.total();
    },

    /**
     * Brings the list to a scroll offset. Writing the scroll position disturbs a fling, and ends it on iOS, so with
     * `mayShift` the rows are shifted instead. Near the first row they aren't: a shift would hide that row, or
     * leave a gap above it.
     */
    moveTo(offset: number, mayShift: boolean) {
      if (mayShift && Math.min(top, offset) > frame.viewport) return setShift(offset - top);
      setShift(0);
      const missing = offset - readTop();
      if (Math.abs(missing) >= 0.5) scroller.scrollBy({ top: missing, behavior: "instant" });
      top = readTop();
    },

    dispose() {
      sizes.disconnect();
      mounted.clear();
    },
  };
}
