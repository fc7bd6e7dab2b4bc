/*
 * Fills lines greedily. Each word is joined into pieces and measured, then put on the current line
 * or a new one. The finished lines are joined and measured again, since pieces can join across
 * words.
 */
import { joinPieces, type Piece, type Word } from "./words";

export interface MeasuredPiece extends Piece {
  width: number;
}

export const widthOf = (pieces: MeasuredPiece[]) => pieces.reduce((sum, { width }) => sum + width, 0);

function withoutTrailingSpace(word: Word): Word {
  return word.slice(0, word.findLastIndex(({ text }) => text.trim() !== "") + 1);
}

/** Fills lines of at most `room`, in the order of reading. A word wider than a line is cut between graphemes. */
export function fillLines(words: Word[], room: number, measure: (piece: Piece) => number): MeasuredPiece[][] {
  const measured = (word: Word) => joinPieces(word).map((piece) => ({ ...piece, width: measure(piece) }));
  const lines: Word[] = [];
  let line: Word = [];
  let used = 0;

  function place(word: Word): void {
    const ink = withoutTrailingSpace(word);
    const inkWidth = widthOf(measured(ink));
    if (inkWidth > room && ink.length > 1) {
      for (const grapheme of word) place([grapheme]);
      return;
    }
    // Blanks at a word's end don't count against the room, so they may hang over the edge. With a
    // room of 8, "one " uses 4 and "two-" still fits, as 4 + 4 isn't more than 8.
    if (ink.length > 0 && line.length > 0 && used + inkWidth > room) {
      lines.push(line);
      line = [];
      used = 0;
    }
    for (const grapheme of word) line.push(grapheme);
    used += inkWidth + widthOf(measured(word.slice(ink.length)));
  }

  for (const word of words) place(word);
  return [...lines, line].map((graphemes) => measured(withoutTrailingSpace(graphemes)));
}
