import {
  findWordMatches,
  hasUnspaced,
  type ParsedSearchQuery,
  parseSearchQuery,
  type SqlDriver,
  type WordMatch,
} from "@/database";
import { SEARCH_MATCH_END, SEARCH_MATCH_START, snapOffset, type TextRange } from "@/domain";
import { LIST } from "../sqlList";
import { type Bindings, createBindings, EVERYTHING } from "./statement";

const SNIPPET_TOKENS = 12;
const SNIPPET_LEAD = 30;
const SNIPPET_LENGTH = 120;
/** The match must show in a row's first line, where half as many of the wide characters have room. */
const UNSPACED_LEAD = 24;
const WIDE = /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}]/u;
const UNSPACED_LENGTH = 80;
const ELLIPSIS = "…";

const FULL_TEXT_SNIPPET = `snippet(search_fts, 4, '${SEARCH_MATCH_START}', '${SEARCH_MATCH_END}',
  '${ELLIPSIS}', ${SNIPPET_TOKENS})`;

interface StretchRow {
  stretch: string;
  /** Counted from 1, in code points, like the length. */
  stretch_start: number;
  text_length: number;
}

/** What a document's snippet is made of: its whole `text` for a query with words, else a stretch of it. */
export interface DocumentRow extends StretchRow {
  rowid: number;
  text: string;
}

const termsOf = ({ marks, tags }: ParsedSearchQuery) => [...marks, ...tags.map((tag) => tag.mark)];

/** The columns of a `DocumentRow` for the document `d`. A stretch begins a little before the query's first term. */
export function snippetColumns(parsed: ParsedSearchQuery, bind: Bindings): string {
  if (parsed.fts !== null) return "d.rowid, d.text";
  const [term] = termsOf(parsed);
  const start = term ? `max(1, instr(lower(d.text), lower(${bind.value(term)})) - ${SNIPPET_LEAD})` : "1";
  return `d.rowid, substr(d.text, ${start}, ${SNIPPET_LENGTH}) AS stretch, ${start} AS stretch_start,
    length(d.text) AS text_length`;
}

function highlight(text: string, terms: readonly string[]): string {
  if (terms.length === 0) return text;
  const literals = terms
    .toSorted((a, b) => b.length - a.length)
    .map((term) => term.replace(/[\\^$.*+?()[\]{}|]/g, "\\$&"));
  return text.replace(new RegExp(literals.join("|"), "giu"), `${SEARCH_MATCH_START}$&${SEARCH_MATCH_END}`);
}

/** The stretch with every term bracketed, whatever its case, and an ellipsis where something was cut. */
function toSnippet(row: StretchRow, terms: readonly string[]): string {
  const before = row.stretch_start > 1 ? ELLIPSIS : "";
  const after = row.stretch_start - 1 + SNIPPET_LENGTH < row.text_length ? ELLIPSIS : "";
  return before + highlight(row.stretch, terms) + after;
}

/** Vowel and tone signs, and what an emoji has after its first part: a skin tone, others that are joined to it. */
const MARKS = /^(?:[\p{M}\p{Emoji_Modifier}]|\u200D\p{Extended_Pictographic})+/u;

/** The offset, or the next one that parts no character from its marks. */
function pastMarks(text: string, offset: number): number {
  const whole = snapOffset(text, offset, "up");
  return whole + (MARKS.exec(text.slice(whole))?.[0].length ?? 0);
}

/** Where to begin to show the most different words within reach, and of a word that comes there again the nearest one. */
function bestMatch(matches: readonly WordMatch[], reach: number): WordMatch | undefined {
  const counts = new Map<string, number>();
  let from = 0;
  let most = 1;
  let next = 0;
  for (const first of matches) {
    for (let match = matches[next]; match && match.start < first.start + reach; match = matches[++next]) {
      counts.set(match.word, (counts.get(match.word) ?? 0) + 1);
    }
    if (counts.size > most) [from, most] = [first.start, counts.size];
    const left = (counts.get(first.word) ?? 0) - 1;
    if (left > 0) counts.set(first.word, left);
    else counts.delete(first.word);
  }
  if (most === 1) return matches[0];
  const near = matches.filter(({ start }) => start >= from && start < from + reach);
  return near.find(({ word }, index) => near.findLastIndex((match) => match.word === word) === index);
}

function joined(ranges: readonly TextRange[]): TextRange[] {
  const whole: TextRange[] = [];
  for (const { start, end } of ranges) {
    const previous = whole.at(-1);
    if (previous && start <= previous.end) previous.end = Math.max(previous.end, end);
    else whole.push({ start, end });
  }
  return whole;
}

function unspacedSnippet(stored: string, words: readonly string[]): string {
  const text = stored.normalize("NFC");
  const matches = findWordMatches(text, words);
  const beginning = new Set(matches.filter(({ begins }) => begins).map(({ word }) => word));
  // Letters within another word count only where the word itself is nowhere.
  const clearest = matches.filter(({ begins, word }) => begins || !beginning.has(word));
  const first = bestMatch(clearest, UNSPACED_LENGTH - UNSPACED_LEAD)?.start ?? 0;
  const isWide = WIDE.test(text.slice(Math.max(0, first - UNSPACED_LEAD), first));
  const lead = isWide ? UNSPACED_LEAD / 2 : UNSPACED_LEAD;
  let from = first > lead ? pastMarks(text, first - lead) : 0;
  // Some of these scripts, and words beside the others, do have blanks.
  if (from > 0) from += text.slice(from, first).search(/\s/) + 1;
  const to = pastMarks(text, from + UNSPACED_LENGTH);
  let snippet = from > 0 ? ELLIPSIS : "";
  let copied = from;
  for (const match of joined(matches).filter(({ start, end }) => end > from && start < to)) {
    const start = Math.max(match.start, copied);
    const end = pastMarks(text, Math.min(match.end, to));
    snippet += text.slice(copied, start) + SEARCH_MATCH_START + text.slice(start, end) + SEARCH_MATCH_END;
    copied = end;
  }
  return snippet + text.slice(copied, to) + (to < text.length ? ELLIPSIS : "");
}

async function wordSnippets(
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

/** The snippets of documents in their order, each with the query's words or terms bracketed. */
export async function toSnippets(
  driver: SqlDriver,
  parsed: ParsedSearchQuery,
  documents: readonly DocumentRow[],
): Promise<string[]> {
  if (parsed.fts !== null) return wordSnippets(driver, parsed, documents);
  const terms = termsOf(parsed);
  return documents.map((document) => toSnippet(document, terms));
}

/** By their ids, the snippets of those messages that have a text. Where the query isn't in it, that is its beginning. */
export async function readSnippets(
  driver: SqlDriver,
  query: string,
  messageIds: readonly string[],
): Promise<Map<string, string>> {
  const parsed = parseSearchQuery(query) ?? EVERYTHING;
  const bind = createBindings();
  const rows = await driver.getAllAsync<DocumentRow & { message_id: string }>(
    `SELECT d.message_id, ${snippetColumns(parsed, bind)}
     FROM search_documents d WHERE d.id IN ${bind.list(messageIds.map((id) => `message_text:${id}`))}`,
    bind.params,
  );
  const snippets = await toSnippets(driver, parsed, rows);
  return new Map(rows.map((row, index) => [row.message_id, snippets[index] ?? ""]));
}
