export type FindDirection = "first" | "next" | "previous";

/** Each new record is one command; an empty query ends the search. */
export interface PdfFindRequest {
  query: string;
  direction: FindDirection;
  seq: number;
}

export interface PdfFindResult {
  query: string;
  /** Of the current match, from 0. */
  index: number;
  count: number;
}

/** Without `text` the previous query is repeated. Null when there is neither a search nor one to end. */
export function nextFindRequest(
  previous: PdfFindRequest | null,
  direction: FindDirection,
  text?: string,
): PdfFindRequest | null {
  const query = (text ?? previous?.query ?? "").trim();
  const seq = (previous?.seq ?? 0) + 1;
  if (query !== "") return { query, direction, seq };
  return previous?.query ? { query, direction: "first", seq } : null;
}
