import type { TextMark } from "./markTypes";
import { findNewMarkers, hasNewMarker } from "./newMarkers";
import { isFenceLine, maskCode, readHeadingOpener, readQuote } from "./syntaxRules";

/** A changed text, and where its caret stands. */
export interface TypedReplacement {
  text: string;
  caret: number;
}

/**
 * For a change that inserted just one line feed outside a code fence: where, and the line before it. The caret
 * tells which of several line feeds in a row is the new one.
 */
function readEnter(previous: string, { text, caret }: TypedReplacement, marks: readonly TextMark[]) {
  const at = caret - 1;
  if (at < 0 || text !== `${previous.slice(0, at)}\n${previous.slice(at)}`) return null;
  const earlierLines = maskCode(previous, marks).slice(0, at).split("\n");
  const line = earlierLines.pop() ?? "";
  if (earlierLines.filter(isFenceLine).length % 2 === 1) return null;
  return { at, line, lineStart: at - line.length };
}

/** The text of a list or quote line, and what opens the line after it. */
function readItem(line: string): { text: string; nextOpener: string } | null {
  const item = /^(\s*)(?:([•*-])|(\d+)\.)\s(.*)$/.exec(line);
  if (item) {
    const [, indentation, bullet, number, text = ""] = item;
    return { text, nextOpener: `${indentation}${number ? `${BigInt(number) + 1n}.` : bullet} ` };
  }
  const quoted = readQuote(line);
  return quoted === null ? null : { text: quoted, nextOpener: "> " };
}

/** After Enter on a list or quote line: continues it, or ends it on an empty item. `marks` are those of `previous`. */
export function continueTypedList(
  previous: string,
  typed: TypedReplacement,
  marks: readonly TextMark[] = [],
): TypedReplacement | null {
  const enter = readEnter(previous, typed, marks);
  const item = enter && readItem(enter.line);
  if (!item) return null;
  const below = typed.text.slice(enter.at + 1);
  const isEmpty = item.text.trim() === "" && !/^[^\S\n]*\S/.test(below);
  const head = isEmpty
    ? typed.text.slice(0, enter.lineStart)
    : typed.text.slice(0, enter.at + 1) + item.nextOpener;
  return { text: head + below, caret: head.length };
}

/** After Enter on an open heading line: writes its closing signs. `marks` are those of `previous`. */
export function closeTypedTitle(
  previous: string,
  typed: TypedReplacement,
  marks: readonly TextMark[] = [],
  storedText = "",
): TypedReplacement | null {
  const enter = readEnter(previous, typed, marks);
  const heading = enter && readHeadingOpener(enter.line);
  if (!heading || enter.line.includes("#", heading.titleStart)) return null;
  // Closing signs would make a heading of a stored line that only looks like one.
  const opener = { start: enter.lineStart, end: enter.lineStart + heading.titleStart };
  if (!hasNewMarker(findNewMarkers(previous, storedText), previous, opener)) return null;
  const titleEnd = enter.lineStart + enter.line.trimEnd().length;
  return {
    text: typed.text.slice(0, titleEnd) + heading.signs + typed.text.slice(titleEnd),
    caret: enter.at + 1 + heading.signs.length,
  };
}
