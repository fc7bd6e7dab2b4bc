import type { ConversationRowVM } from "@/repositories/client";

export type ConversationFilter = "all" | "pinned" | "archived";
export type FilterCounts = Record<ConversationFilter, number>;

/** The rows under each filter, in list order. An archived conversation stands only under its own. */
export function viewsOf(rows: readonly ConversationRowVM[]): Record<ConversationFilter, ConversationRowVM[]> {
  const all = rows.filter((row) => !row.archived);
  return { all, pinned: all.filter((row) => row.pinned), archived: rows.filter((row) => row.archived) };
}
