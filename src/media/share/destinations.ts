import type { ConversationRowVM } from "@/repositories/client";

export function destinationTitle(row: Pick<ConversationRowVM, "title">, untitled: string): string {
  return row.title?.trim() || untitled;
}

/** The form in which titles are compared: without accents, capitals and surrounding space. */
export function normalize(text: string): string {
  return text
    .normalize("NFD")
    .replace(/\p{Diacritic}/gu, "")
    .toLocaleLowerCase()
    .trim();
}

/** The rows whose shown title holds the query, in their order. */
export function filterDestinations(
  rows: readonly ConversationRowVM[],
  query: string,
  untitled: string,
): readonly ConversationRowVM[] {
  const wanted = normalize(query);
  return wanted === ""
    ? rows
    : rows.filter((row) => normalize(destinationTitle(row, untitled)).includes(wanted));
}
