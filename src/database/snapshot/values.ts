import type { PortableRow } from "./document";

// A row may come from a foreign file, so a value of the wrong type reads as empty.

export const textOf = (value: unknown): string => (typeof value === "string" ? value : "");
export const numberOf = (value: unknown): number => (typeof value === "number" ? value : 0);

/** For conversations and messages. */
export const isLive = (row: PortableRow): boolean => row.deleted_at_ms == null;

/** The rows by the value of a column, each group in the order given. */
export function groupRows(rows: readonly PortableRow[], column: string): Map<string, PortableRow[]> {
  const groups = new Map<string, PortableRow[]>();
  for (const row of rows) {
    const key = textOf(row[column]);
    const group = groups.get(key);
    if (group) group.push(row);
    else groups.set(key, [row]);
  }
  return groups;
}

/** Ascending by each column in turn; texts by code unit. */
export function byColumns(...columns: string[]): (a: PortableRow, b: PortableRow) => number {
  return (a, b) => {
    for (const column of columns) {
      const first = a[column] ?? 0;
      const second = b[column] ?? 0;
      if (first !== second) return first < second ? -1 : 1;
    }
    return 0;
  };
}
