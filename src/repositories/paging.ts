import type { SqlParam } from "@/database";
import type { MessageCursor } from "./records/types";

/** The engine compiles a statement anew for every value bound to a bare `LIMIT ?`; a sum it leaves alone. */
export const BOUND_LIMIT = "LIMIT ? + 0";

/** The nearest whole number inside the bounds. */
export function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(highest, Math.max(lowest, Math.floor(value) || 0));
}

export type PageDirection = "older" | "newer";

export function cursorOf({ createdAt, id }: MessageCursor): MessageCursor {
  return { createdAt, id };
}

/** Without a cursor, a position beyond every message: one statement then serves the first page as well. */
export function cursorParams(cursor: MessageCursor | null | undefined, direction: PageDirection): SqlParam[] {
  if (cursor) return [cursor.createdAt, cursor.id];
  return [direction === "older" ? Number.MAX_VALUE : -Number.MAX_VALUE, ""];
}

/** Ends a WHERE clause with a keyset page. It binds `cursorParams` and then the limit. */
export function keysetSql(direction: PageDirection, time = "m.created_at_ms", id = "m.id"): string {
  const [beyond, order] = direction === "older" ? ["<", "DESC"] : [">", "ASC"];
  return `(${time}, ${id}) ${beyond} (?, ?) ORDER BY ${time} ${order}, ${id} ${order} ${BOUND_LIMIT}`;
}
