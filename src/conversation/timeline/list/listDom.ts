import { nextFrame } from "@/platform/idle";
import { laidOutHeight, watchSizes } from "@/platform/measure";
import type { ListGeometry } from "./geometry";

/** Kept above the content, which has no scroll bar that would show it: room for some 5,000 messages without a rest. */
const ROOM = 1_000_000;

export interface ListElements {
  scroller: HTMLElement;
  /** Stands before the content, and keeps room above it. */
  room: HTMLElement;
  /** Holds the other three, and never leaves the viewport's top uncovered: it sticks there. */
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
  /** How much of the content the viewport has no room for. */
  let hiddenHeight: number | undefined;
  let top = 0;
  let room = 0;

  const maxTop = () => scroller.scrollHeight - scroller.clientHeight;
  // Safari reports positions beyond both ends while the list bounces.
  const readTop = () => Math.max(0, Math.min(scroller.scrollTop, maxTop()));

  function setRoom(next: number) {
    if (Math.abs(next - room) < 0.01) return;
    room = next;
    elements.room.style.marginBottom = `${room}px`;
  }

  const missingTo = (next: number) => next - readTop();

  /**
   * None where nothing above can change any more: the list then ends, and bounces, at its first row. Otherwise whole
   * pixels, or WebKit, which scrolls by those, could stop one short of the end.
   */
  function roomAtRest(offset: number) {
    if (geometry.isKnownAbove(offset)) return 0;
    return room > ROOM / 2 && room < ROOM * 2 ? Math.round(room) : ROOM;
  }

  return {
    offset: () => Math.max(0, top - room),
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
      const hidden = geometry.contentHeight() - frame.viewport;
      if (hiddenHeight !== hidden) content.style.bottom = `${-hidden}px`;
      hiddenHeight = hidden;
    },

    /**
     * Brings the list to a scroll offset. A written scroll position disturbs a glide, and ends it on iOS or loses
     * the place, so without `mayWrite` the content moves within its room instead.
     */
    moveTo(offset: number, mayWrite: boolean) {
      if (!mayWrite) return setRoom(top - offset);
      const next = roomAtRest(offset);
      if (Math.abs(next - room) >= 1 || Math.abs(missingTo(offset + room)) >= 0.5) {
        // The longer way first: the browser would cut off a position beyond the end.
        if (next > room) setRoom(next);
        const missing = missingTo(offset + next);
        if (Math.abs(missing) >= 0.5) scroller.scrollBy({ top: missing, behavior: "instant" });
        setRoom(next);
      }
      top = readTop();
    },

    dispose() {
      sizes.disconnect();
      mounted.clear();
    },
  };
}
