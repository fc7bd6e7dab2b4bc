import bidiFactory from "bidi-js";
import { LineBreaker } from "linebreak";
import { splitGraphemes } from "@/domain";
import { type Choice, type FontBook, RIGHT_TO_LEFT } from "./fontBook";
import type { PdfTextRun } from "./pdfTextRun";

/** Text that is drawn in one go: one face, one style, one direction. */
export interface Piece extends Choice {
  run: PdfTextRun;
  /** The bidirectional level; odd ones run from right to left. */
  level: number;
}

/** The graphemes between two places at which a line may end. */
export type Word = Piece[];

const bidi = bidiFactory();
const KANA = /[\p{sc=Hiragana}\p{sc=Katakana}]/u;
const STANDS_ALONE = /[\p{S}\p{P}\p{scx=Han}\p{scx=Hiragana}\p{scx=Katakana}\p{sc=Hangul}]/u;
const THAI = /\p{sc=Thai}/u;
const MAY_RUN_BACKWARDS = /[\u0590-\u08FF\u200F\u202B\u202E\u2067\uFB1D-\uFDFF\uFE70-\uFEFC]/;
const thaiWords =
  typeof Intl.Segmenter === "function" ? new Intl.Segmenter("th", { granularity: "word" }) : null;

/** The runs cut at their line breaks. A break at the very end opens no further paragraph. */
export function* paragraphsOf(runs: Iterable<PdfTextRun>): Generator<PdfTextRun[]> {
  let paragraph: PdfTextRun[] = [];
  for (const run of runs) {
    for (const [index, line] of run.text.split(/\r\n|[\n\r\v\f\u0085\u2028\u2029]/).entries()) {
      if (index > 0) {
        yield paragraph;
        paragraph = [];
      }
      const text = line
        .normalize("NFC")
        .replaceAll("\t", "    ")
        .replace(/\p{Cc}/gu, "\uFFFD");
      if (text !== "") paragraph.push({ ...run, text });
    }
  }
  if (paragraph.length > 0) yield paragraph;
}

function breakPositions(text: string): Set<number> {
  const positions = new Set<number>();
  const breaker = new LineBreaker(text);
  for (let next = breaker.nextBreak(); next; next = breaker.nextBreak()) positions.add(next.position);
  // Thai has no spaces between its words: it takes a dictionary to find them.
  if (thaiWords && THAI.test(text)) {
    for (const { index, segment } of thaiWords.segment(text)) if (THAI.test(segment)) positions.add(index);
  }
  return positions;
}

export async function wordsOf(paragraph: PdfTextRun[], choose: FontBook) {
  const text = paragraph.map((run) => run.text).join("");
  const breaks = breakPositions(text);
  const embedding = MAY_RUN_BACKWARDS.test(text) ? bidi.getEmbeddingLevels(text) : null;
  const japanese = KANA.test(text);
  const words: Word[] = [];
  let position = 0;
  for (const run of paragraph) {
    const graphemes = splitGraphemes(run.text);
    for (const [index, { text, face }] of (await choose(graphemes, run, japanese)).entries()) {
      if (position === 0 || breaks.has(position)) words.push([]);
      if (text !== "") words.at(-1)?.push({ text, face, run, level: embedding?.levels[position] ?? 0 });
      position += (graphemes[index] as string).length;
    }
  }
  return { words, rightToLeft: embedding?.paragraphs[0]?.level === 1 };
}

function canBeJoined(last: Piece, next: Piece): boolean {
  if (last.face !== next.face || last.run !== next.run || last.level !== next.level) return false;
  // A picture of one character serves again and again; only letters that touch need one for the word.
  if (!next.face) return !STANDS_ALONE.test(last.text + next.text);
  // The font turns backward letters round, but not the signs between them.
  return next.level % 2 === 0 || (RIGHT_TO_LEFT.test(last.text) && RIGHT_TO_LEFT.test(next.text));
}

/** Joins neighbours that can be drawn in one go. */
export function joinPieces(pieces: readonly Piece[]): Piece[] {
  const joined: Piece[] = [];
  for (const piece of pieces) {
    const last = joined.at(-1);
    if (last && canBeJoined(last, piece)) last.text += piece.text;
    else joined.push({ ...piece });
  }
  return joined;
}

/** A line's pieces from left to right, with the brackets of backward text mirrored. */
export function inVisualOrder<Placed extends Piece>(line: Placed[]): Placed[] {
  const highest = Math.max(0, ...line.map(({ level }) => level));
  if (highest === 0) return line;
  const ordered = line.map((piece) =>
    piece.level % 2 === 1 && piece.text.length === 1
      ? { ...piece, text: bidi.getMirroredCharacter(piece.text) ?? piece.text }
      : piece,
  );
  for (let level = highest; level > 0; level--) {
    for (let start = 0; start < ordered.length; start++) {
      let end = start;
      while ((ordered[end]?.level ?? 0) >= level) end++;
      ordered.splice(start, end - start, ...ordered.slice(start, end).reverse());
      start = end;
    }
  }
  return ordered;
}
