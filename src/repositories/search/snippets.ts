import { findWordMatches, hasUnspaced, type ParsedSearchQuery, type SqlDriver } from "@/database";
import { SEARCH_MATCH_END, SEARCH_MATCH_START, snapOffset } from "@/domain";
import { LIST } from "../sqlList";
import type { Bindings } from "./statement";

const SNIPPET_TOKENS = 12;
const SNIPPET_LEAD = 30;
const SNIPPET_LENGTH = 120;
/** Unspaced characters are about twice as wide, and the match must show in a row's first line. */
const UNSPACED_LEAD = 12;
const UNSPACED_LENGTH = 80;
const ELLIPSIS = "…";

const FULL_TEXT_SNIPPET = `snippet(search_fts, 4, '${SEARCH_MATCH_START}', '${SEARCH_MATCH_END}',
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

/** The offset, or the next one that parts no character from its vowel or tone signs. */
function pastMarks(text: string, offset: number): number {
  const whole = snapOffset(text, offset, "up");
  return whole + (/^\p{M}+/u.exec(text.slice(whole))?.[0].length ?? 0);
}

function unspacedSnippet(stored: string, words: readonly string[]): string {
  const text = stored.normalize("NFC");
  const matches = findWordMatches(text, words);
  const [first = { start: 0, end: 0 }] = matches;
  const from = first.start > UNSPACED_LEAD ? pastMarks(text, first.start - UNSPACED_LEAD) : 0;
  const to = pastMarks(text, from + UNSPACED_LENGTH);
  let snippet = from > 0 ? ELLIPSIS : "";
  let copied = from;
  for (const match of matches.filter(({ start }) => start < to)) {
    const start = Math.max(match.start, copied);
    const end = pastMarks(text, Math.min(match.end, to));
    snippet += text.slice(copied, start) + SEARCH_MATCH_START + text.slice(start, end) + SEARCH_MATCH_END;
    copied = end;
  }
  return snippet + text.slice(copied, to) + (to < text.length ? ELLIPSIS : "");
}

/** The snippets of documents that were found by words, in their order. */
export async function wordSnippets(
  driver: SqlDriver,
  { fts, words }: ParsedSearchQuery,
  documents: readonly { rowid: number; text: string }[],
): Promise<string[]> {
  const spaced = documents.filter(({ text }) => !hasUnspaced(text)).map(({ rowid }) => rowid);
  // One pass between the first row and the last: looking each one up would work the prefix out anew.
  const rows =
    spaced.length === 0
      ? []
      : await driver.getAllAsync<{ rowid: number; snippet: string }>(
          `SELECT rowid, ${FULL_TEXT_SNIPPET} AS snippet FROM search_fts
           WHERE +rowid IN ${LIST} AND search_fts MATCH ?2 AND rowid BETWEEN ?3 AND ?4`,
          [JSON.stringify(spaced), fts, Math.min(...spaced), Math.max(...spaced)],
        );
  const snippets = new Map(rows.map(({ rowid, snippet }) => [rowid, snippet]));
  return documents.map(({ rowid, text }) => snippets.get(rowid) ?? unspacedSnippet(text, words));
}
