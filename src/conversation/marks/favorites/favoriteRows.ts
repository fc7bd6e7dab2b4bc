import type { MarkedMessage } from "@/repositories/client";

const CHARACTERS_PER_LINE = 34;

export type FavoriteRow =
  { kind: "date"; key: string; label: string } | { kind: "message"; key: string; item: MarkedMessage };

const folded = (text: string) =>
  text
    .normalize("NFKD")
    .replace(/[\p{M}\u0640]/gu, "")
    .toLowerCase();

/** Whether the text holds the query, whatever the accents and capitals of either. */
export function matchesQuery(text: string | null, query: string): boolean {
  const wanted = folded(query.trim());
  return wanted === "" || folded(text ?? "").includes(wanted);
}

/** The matching favourites by the time they were written, newest first, under a row for each day. */
export function buildFavoriteRows(
  favorites: readonly MarkedMessage[],
  query: string,
  dateLabel: (time: number) => string,
): FavoriteRow[] {
  const matching = favorites
    .filter(({ text }) => matchesQuery(text, query))
    .sort((a, b) => b.createdAt - a.createdAt || (a.messageId < b.messageId ? 1 : -1));
  const rows: FavoriteRow[] = [];
  let day: string | null = null;
  for (const item of matching) {
    const label = dateLabel(item.createdAt);
    if (label !== day) rows.push({ kind: "date", key: `d:${item.createdAt}`, label });
    day = label;
    rows.push({ kind: "message", key: item.messageId, item });
  }
  return rows;
}

export function bubbleLineLimit(fontScale: number): number {
  return fontScale >= 1.5 ? 8 : 12;
}

/** An estimate, so that no bubble has to be measured. */
export function isLongMessage(text: string, lineLimit: number): boolean {
  const linesOf = (line: string) => Math.max(1, Math.ceil(line.length / CHARACTERS_PER_LINE));
  return text.split("\n").reduce((sum, line) => sum + linesOf(line), 0) > lineLimit;
}
