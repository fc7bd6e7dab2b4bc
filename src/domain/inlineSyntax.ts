import { INLINE_MARK_TYPES, TEXT_MARKS, type TextMark, type TextMarkType, TYPED_MARKERS } from "./markTypes";
import type { IsNewMarker } from "./newMarkers";
import { hasLetterOrNumber, isWhiteSpace, type TextRange } from "./text";

/** Where syntax stands in a text, in that text's offsets. */
export interface TypedSyntax {
  /** Marker characters: dimmed while typing, removed on sending. */
  hidden: TextRange[];
  /** Not normalised. */
  marks: TextMark[];
  /** The "-" or "*" of each bullet line. */
  bullets: number[];
}

/** A text while its syntax is read. */
export interface SyntaxReading {
  text: string;
  isNew: IsNewMarker;
  found: TypedSyntax;
}

const MARKER_TYPES = new Map(INLINE_MARK_TYPES.map((type) => [TEXT_MARKS[type].typed, type]));
const OPENING_CONTEXT = new RegExp(`[\\s([{"'“‘>${TYPED_MARKERS}]`);

/** Adds the emphasis pairs between two offsets to `found`. Pairs close innermost first. */
export function readEmphasis({ text, isNew, found }: SyntaxReading, from: number, to: number): void {
  const opens = (at: number) =>
    (at === from || OPENING_CONTEXT.test(text.charAt(at - 1))) &&
    at + 1 < to &&
    !isWhiteSpace(text.charAt(at + 1)) &&
    text[at + 1] !== text[at];
  const closes = (opener: number, at: number) =>
    at > opener + 1 &&
    !isWhiteSpace(text.charAt(at - 1)) &&
    (at + 1 === to || !hasLetterOrNumber(text.charAt(at + 1)));

  const openers = new Map<TextMarkType, number>();
  for (let at = from; at < to; at++) {
    const type = MARKER_TYPES.get(text.charAt(at));
    if (!type) continue;
    const opener = openers.get(type);
    if (opener !== undefined && closes(opener, at)) {
      openers.delete(type);
      if (!isNew(opener) && !isNew(at)) continue;
      found.hidden.push({ start: opener, end: opener + 1 }, { start: at, end: at + 1 });
      found.marks.push({ start: opener + 1, end: at, type });
      for (const [pendingType, pending] of openers) if (pending > opener) openers.delete(pendingType);
    } else if (opens(at)) {
      openers.set(type, at);
    }
  }
}
