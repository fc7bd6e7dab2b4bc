import { createHeightTable, type RowRange } from "./heightTable";

/** A line of a row: a share of its height from 0 (top) to 1 (bottom), or the top of its body. */
export type RowLine = number | "body";

export interface RowPlace {
  key: string;
  line: RowLine;
  /** How far below the viewport's top that line stands. */
  distance: number;
}

/** What the list holds still while heights change. */
export type Place = RowPlace | "end";

/** The heights at the viewport's edges where something else hides the rows. */
export interface Insets {
  top: number;
  bottom: number;
}

/** At most this much is mounted on either side of the viewport. */
const MAX_OVERSCAN = 800;
/** The window is drawn anew when it reaches less far than this share of the overscan. */
const NEEDED_OVERSCAN = 0.75;
/**
 * Beyond this share it grows by a few rows at a time. A row may be twice as high as its estimate, and mounting
 * all that the estimates ask for would put the work of several frames into one.
 */
const URGENT_OVERSCAN = 0.4;
const ROWS_PER_STEP = 2;

export type ListGeometry = ReturnType<typeof createListGeometry>;

/** The arithmetic of the list, without a DOM. An offset is the viewport's top within the whole content. */
export function createListGeometry() {
  const table = createHeightTable();
  const frame = { header: 0, footer: 0, viewport: 0 };
  let hasOlder = false;

  const contentHeight = () => Math.max(frame.viewport, frame.header + table.total() + frame.footer);
  /** Short content stands at the bottom, so this can be more than the header's height. */
  const firstItemOffset = () => contentHeight() - frame.footer - table.total();
  const clamp = (offset: number) => Math.max(0, Math.min(offset, contentHeight() - frame.viewport));

  function lineOf(key: string, line: RowLine): number {
    const index = table.indexOf(key);
    const within = line === "body" ? (table.sizeOf(key)?.lead ?? 0) : line * table.heightOf(index);
    return firstItemOffset() + table.topOf(index) + within;
  }

  function placeOf(key: string, line: RowLine, offset: number): RowPlace {
    return { key, line, distance: lineOf(key, line) - offset };
  }

  function offsetOf(place: Place): number {
    return place === "end"
      ? contentHeight() - frame.viewport
      : lineOf(place.key, place.line) - place.distance;
  }

  function rangeAround(offset: number, margin: number): RowRange {
    const top = offset - firstItemOffset();
    return { first: table.indexAt(top - margin), last: table.indexAt(top + frame.viewport + margin) };
  }

  /**
   * The first row that begins inside the viewport, because the one that the upper edge cuts may still grow. A row
   * that was never measured is passed over, because it would push the others when it gets its height. The place is
   * the row's body, because the date above that comes and goes with the row before. Null without rows.
   */
  function placeAt(offset: number): RowPlace | null {
    const { first, last } = rangeAround(offset, 0);
    const [cut, ...others] = table.keys().slice(first, last + 1);
    if (cut === undefined) return null;
    const begun = lineOf(cut, "body") >= offset ? [cut, ...others] : others;
    return placeOf(begun.find(table.sizeOf) ?? begun[0] ?? cut, "body", offset);
  }

  /** Whether all that stands above this offset has been measured, and no older rows can come. */
  function isKnownAbove(offset: number): boolean {
    return !hasOlder && table.keys().slice(0, rangeAround(offset, 0).first).every(table.sizeOf);
  }

  /** Takes the new keys. A place whose row is gone passes to the nearest row that stays, or else to the end. */
  function replaceKeys(keys: readonly string[], place: Place | null, offset: number): Place {
    let kept = place ?? "end";
    if (kept !== "end" && !keys.includes(kept.key)) {
      const [before, staying, at] = [table.keys(), new Set(keys), table.indexOf(kept.key)];
      const stays = (key: string) => staying.has(key);
      const nearest = before.slice(at).find(stays) ?? before.findLast(stays);
      kept = nearest === undefined ? "end" : placeOf(nearest, "body", offset);
    }
    table.setKeys(keys);
    return kept;
  }

  /** The rows to mount at this offset, and ahead of it if asked; null when those that are mounted will do. */
  function windowAt(offset: number, mounted: ReadonlySet<string>, ahead: boolean): string[] | null {
    const keys = table.keys();
    const isMounted = (index: number) => mounted.has(keys[index] ?? "");
    const overscan = ahead ? Math.min(frame.viewport, MAX_OVERSCAN) : 0;
    const around = (share: number) => rangeAround(offset, share * overscan);
    const lacks = (first: number, last: number) =>
      keys.slice(first, last + 1).some((key) => !mounted.has(key));
    const [urgent, needed, most] = [around(URGENT_OVERSCAN), around(NEEDED_OVERSCAN), around(1)];
    if (!lacks(needed.first, needed.last)) return null;

    function widen(edge: number, limit: number, grows: boolean): number {
      const step = Math.sign(limit - edge);
      let [at, room] = [edge, grows ? ROWS_PER_STEP : 0];
      while (at !== limit && (isMounted(at + step) || room-- > 0)) at += step;
      return at;
    }
    const first = widen(urgent.first, most.first, lacks(needed.first, urgent.first));
    const last = widen(urgent.last, most.last, lacks(urgent.last, needed.last));
    return keys.slice(first, last + 1);
  }

  /** The least scroll from this offset that shows the row whole, or its top when it is too tall. */
  function wayTo(key: string, offset: number, insets: Insets): number {
    const { distance: top } = placeOf(key, 0, offset);
    const above = top - insets.top;
    const below = top + table.heightOf(table.indexOf(key)) - (frame.viewport - insets.bottom);
    return above < 0 ? above : Math.max(0, Math.min(above, below));
  }

  return {
    table,
    frame,
    contentHeight,
    firstItemOffset,
    clamp,
    wayTo,
    placeOf,
    placeAt,
    isKnownAbove,
    setHasOlder(next: boolean) {
      hasOlder = next;
    },
    offsetOf,
    rangeAround,
    replaceKeys,
    windowAt,
  };
}
