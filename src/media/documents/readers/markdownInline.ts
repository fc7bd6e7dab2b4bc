import {
  INLINE_MARK_TYPES,
  type MarkedText,
  TEXT_MARKS,
  type TextMark,
  type TextMarkType,
  type TextRange,
} from "@/domain";
import { DOCUMENT_MAX_CHARS } from "../documentModel";
import { addressEndSearch, codeEndSearch, destinationEndSearch, runEnd } from "./inlineSearches";

/** Twice what is shown, so that emphasis which is open at the limit may still close. */
const MAX_KEPT_UNITS = 2 * DOCUMENT_MAX_CHARS;

/** The type of each sign of one or two equal characters. */
const EMPHASIS = new Map<string, TextMarkType>([
  ["__", "bold"],
  ["_", "italic"],
]);
for (const type of INLINE_MARK_TYPES) {
  const { markdown } = TEXT_MARKS[type];
  // Runs of backticks have rules of their own.
  if (typeof markdown === "string" && markdown !== "`") EMPHASIS.set(markdown, type);
}
const DELIMITERS = [...EMPHASIS.keys()].join("");
const ESCAPABLE = new Set(`\\\`[]()#+-.!:&>|{}<${DELIMITERS}`);
const SYNTAX = new RegExp(`[\\\\\`[<${DELIMITERS}]`);

/** The ends of the line count as white space. */
const isSpace = (character: string | undefined) => character === undefined || /\s/.test(character);

/** What a run of delimiters may do. An underscore inside a word does nothing. */
function powersOf(line: string, start: number, end: number) {
  const underscore = line[start] === "_";
  // Two units on either side, since a letter may take both.
  // V8 14.6 doesn't find "𠀀" by a class in brackets right before the end.
  const afterWord = underscore && /(?:\p{L}|\p{N})$/u.test(line.slice(Math.max(start - 2, 0), start));
  const beforeWord = underscore && /^[\p{L}\p{N}]/u.test(line.slice(end, end + 2));
  return { opens: !isSpace(line[end]) && !afterWord, closes: !isSpace(line[start - 1]) && !beforeWord };
}

/** The line without what `cuts` covers (+1 where a cut begins, -1 where it ends), and the marks moved along. */
function withoutCuts(line: string, cuts: Int32Array, marks: readonly TextMark[]): MarkedText {
  const placeOf = new Int32Array(line.length + 1);
  const kept: string[] = [];
  let depth = 0;
  let keptFrom = 0;
  let place = 0;
  for (let index = 0; index <= line.length; index++) {
    const wasCut = depth > 0;
    depth += cuts[index] as number;
    if (!wasCut && depth > 0) kept.push(line.slice(keptFrom, index));
    if (wasCut && depth === 0) keptFrom = index;
    placeOf[index] = place;
    if (depth === 0) place += 1;
  }
  kept.push(line.slice(keptFrom));
  const moved = marks.map(({ start, end, type }) => ({
    start: placeOf[start] as number,
    end: placeOf[end] as number,
    type,
  }));
  return { text: kept.join(""), marks: moved.filter((mark) => mark.end > mark.start) };
}

/**
 * One line without its escapes and its markers of code, links and emphasis, in time linear in its length.
 * What lies far beyond a document's limit stays as it is written.
 */
export function parseInline(line: string): MarkedText {
  if (!SYNTAX.test(line)) return { text: line, marks: [] };
  const destinationEnd = destinationEndSearch(line);
  const addressEnd = addressEndSearch(line);
  const codeEnd = codeEndSearch(line);
  const cuts = new Int32Array(line.length + 1);
  let cutUnits = 0;
  const marks: TextMark[] = [];
  /** The positions of the open delimiters of each kind. */
  const openers = new Map<string, number[]>([...EMPHASIS.keys()].map((chunk) => [chunk, []]));
  /** Each "[" or "![" that is still open: a link may hold a picture. */
  const brackets: TextRange[] = [];

  function cut(start: number, end: number): void {
    cuts[start] = (cuts[start] as number) + 1;
    cuts[end] = (cuts[end] as number) - 1;
    cutUnits += end - start;
  }

  function enclose(opening: number, closing: number, length: number, type: TextMarkType): void {
    cut(opening, opening + length);
    cut(closing, closing + length);
    if (closing > opening + length) marks.push({ start: opening + length, end: closing, type });
  }

  function takeDelimiters(start: number): number {
    const end = runEnd(line, start);
    const { opens, closes } = powersOf(line, start, end);
    for (let at = start; at < end; at += 2) {
      const chunk = line.slice(at, Math.min(at + 2, end));
      const type = EMPHASIS.get(chunk);
      const opening = closes ? openers.get(chunk)?.at(-1) : undefined;
      if (type && opening !== undefined && opening < start) {
        enclose(opening, at, chunk.length, type);
        for (const open of openers.values()) while ((open.at(-1) ?? -1) >= opening) open.pop();
      } else if (opens) {
        openers.get(chunk)?.push(at);
      }
    }
    return end;
  }

  function takeCode(start: number): number {
    const end = runEnd(line, start);
    const closing = codeEnd(start, end);
    if (closing < 0) return end;
    enclose(start, closing, end - start, "monospace");
    return closing + end - start;
  }

  function openBracket(start: number): number {
    const end = start + (line[start] === "!" ? 2 : 1);
    brackets.push({ start, end });
    return end;
  }

  function closeBracket(closing: number): number {
    const opening = brackets.pop();
    const end = opening ? destinationEnd(closing) : -1;
    if (!opening || end < 0) return closing + 1;
    cut(opening.start, opening.end);
    cut(closing, end);
    return end;
  }

  /** Answers where the scan goes on. */
  function take(at: number): number {
    const character = line[at] as string;
    if (character === "\\" && ESCAPABLE.has(line[at + 1] ?? "")) {
      cut(at, at + 1);
      return at + 2;
    }
    if (character === "`") return takeCode(at);
    if (character === "[" || (character === "!" && line[at + 1] === "[")) return openBracket(at);
    if (character === "]") return closeBracket(at);
    if (DELIMITERS.includes(character)) return takeDelimiters(at);
    const closing = character === "<" ? addressEnd(at) : -1;
    if (closing < 0) return at + 1;
    cut(at, at + 1);
    cut(closing, closing + 1);
    return closing + 1;
  }

  // Counted in what is kept: a picture written into the line takes megabytes and shows as a word.
  for (let at = 0; at < line.length && at - cutUnits <= MAX_KEPT_UNITS; ) at = take(at);
  return withoutCuts(line, cuts, marks);
}
