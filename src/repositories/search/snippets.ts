import { SEARCH_MATCH_END, SEARCH_MATCH_START } from "@/domain";
import type { Bindings } from "./statement";

const SNIPPET_TOKENS = 12;
const SNIPPET_LEAD = 30;
const SNIPPET_LENGTH = 120;
const ELLIPSIS = "…";

export const FULL_TEXT_SNIPPET = `snippet(search_fts, 4, '${SEARCH_MATCH_START}', '${SEARCH_MATCH_END}',
  '${ELLIPSIS}', ${SNIPPET_TOKENS})`;

/** The beginning of the message `m`, for a hit that no words led to. */
export const MESSAGE_OPENING = `substr(COALESCE(m.text, ''), 1, ${SNIPPET_LENGTH})`;

export interface StretchRow {
  stretch: string;
  /** Counted from 1, in code points, like the length. */
  stretch_start: number;
  text_length: number;
}

/** The columns of a `StretchRow`: the text from a little before the term, or without one from its start. */
export function stretchColumns(text: string, term: string | undefined, bind: Bindings): string {
  const start = term ? `max(1, instr(lower(${text}), lower(${bind.value(term)})) - ${SNIPPET_LEAD})` : "1";
  return `substr(${text}, ${start}, ${SNIPPET_LENGTH}) AS stretch, ${start} AS stretch_start,
    length(${text}) AS text_length`;
}

function highlight(text: string, terms: readonly string[]): string {
  if (terms.length === 0) return text;
  const literals = terms
    .toSorted((a, b) => b.length - a.length)
    .map((term) => term.replace(/[\\^$.*+?()[\]{}|]/g, "\\$&"));
  return text.replace(new RegExp(literals.join("|"), "giu"), `${SEARCH_MATCH_START}$&${SEARCH_MATCH_END}`);
}

/** The stretch with every term bracketed, whatever its case, and an ellipsis where something was cut. */
export function toSnippet(row: StretchRow, terms: readonly string[]): string {
  const before = row.stretch_start > 1 ? ELLIPSIS : "";
  const after = row.stretch_start - 1 + SNIPPET_LENGTH < row.text_length ? ELLIPSIS : "";
  return before + highlight(row.stretch, terms) + after;
}
