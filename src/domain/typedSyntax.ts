import { readEmphasis, type SyntaxReading, type TypedSyntax } from "./inlineSyntax";
import { trimWithMarks } from "./markEdits";
import { normalizeMarks } from "./marks";
import { HEADING_TYPES, type MarkedText, type TextMark } from "./markTypes";
import { findNewMarkers, hasNewMarker } from "./newMarkers";
import { isFenceLine, maskCode, readHeadingOpener, readQuote } from "./syntaxRules";
import { linesOf, type TextRange } from "./text";

export type { TypedSyntax };

const noSyntax = (): TypedSyntax => ({ hidden: [], marks: [], bullets: [] });

/** False for a line that is no heading, or whose signs all stood in the stored text. */
function readHeading(reading: SyntaxReading, { start: lineStart, end }: TextRange): boolean {
  const { text, isNew, found } = reading;
  const opener = readHeadingOpener(text.slice(lineStart, end));
  if (!opener) return false;
  const start = lineStart + opener.titleStart;
  const closer = /#{1,3}/.exec(text.slice(start, end));
  const titleEnd = closer ? start + closer.index : end;
  const rest = titleEnd + (closer?.[0].length ?? 0);
  const signs = [{ start: lineStart, end: start }, ...(closer ? [{ start: titleEnd, end: rest }] : [])];
  if (!signs.some((range) => hasNewMarker(isNew, text, range))) return false;
  found.hidden.push(...signs);
  const type = HEADING_TYPES[opener.signs.length - 1] ?? "heading";
  found.marks.push({ start, end: start + text.slice(start, titleEnd).trimEnd().length, type });
  readEmphasis(reading, start, titleEnd);
  readEmphasis(reading, rest, end);
  return true;
}

function readLine(reading: SyntaxReading, { start, end }: TextRange): void {
  if (readHeading(reading, { start, end })) return;
  const { text, isNew, found } = reading;
  const line = text.slice(start, end);
  if (isNew(start) && readQuote(line) !== null) {
    found.hidden.push({ start, end: start + 2 });
    if (end > start + 2) found.marks.push({ start: start + 2, end, type: "quote" });
    readEmphasis(reading, start + 2, end);
  } else if (isNew(start) && /^[-*] /.test(line)) {
    found.bullets.push(start);
    readEmphasis(reading, start + 2, end);
  } else {
    readEmphasis(reading, start, end);
  }
}

/** The fence lines that count: of each two that enclose a block, at least one is new. */
function fencesAmong({ text, isNew }: SyntaxReading, lines: readonly TextRange[]): Set<TextRange> {
  const fences = lines.filter(({ start, end }) => isFenceLine(text.slice(start, end)));
  const isNewFence = (line?: TextRange) => line !== undefined && hasNewMarker(isNew, text, line);
  const partnerOf = (index: number) => fences[index % 2 === 0 ? index + 1 : index - 1];
  return new Set(fences.filter((line, index) => isNewFence(line) || isNewFence(partnerOf(index))));
}

/**
 * Finds the syntax in a text. Give its marks: nothing is read where "codeblock" or "monospace" covers it.
 * For a text that began as a stored one, give that too: only syntax with a marker typed since then counts.
 */
export function parseTypedSyntax(
  text: string,
  marks: readonly TextMark[] = [],
  storedText = "",
): TypedSyntax {
  const found = noSyntax();
  const reading = { text: maskCode(text, marks), isNew: findNewMarkers(text, storedText), found };
  const lines = linesOf(reading.text);
  const fences = fencesAmong(reading, lines);
  let inFence = false;
  for (const line of lines) {
    const { start, end } = line;
    if (fences.has(line)) {
      found.hidden.push({ start, end: Math.min(end + 1, text.length) });
      inFence = !inFence;
    } else if (!inFence) {
      readLine(reading, line);
    } else if (end > start) {
      found.marks.push({ start, end, type: "codeblock" });
    }
  }
  return found;
}

/** Removes the markers and writes the bullets. A bound on a removed unit moves to the next kept one. */
function withoutSyntax(text: string, marks: readonly TextMark[], syntax: TypedSyntax): MarkedText {
  const units = text.split("");
  for (const bullet of syntax.bullets) units[bullet] = "•";
  for (const { start, end } of syntax.hidden) units.fill("", start, end);
  const places = [0];
  let length = 0;
  for (const unit of units) {
    length += unit.length;
    places.push(length);
  }
  const placeOf = (offset: number) => places[Math.min(offset, text.length)] ?? Number.NaN;
  const moved = [...marks, ...syntax.marks].map(({ start, end, type }) => ({
    start: placeOf(start),
    end: placeOf(end),
    type,
  }));
  const plain = units.join("");
  return { text: plain, marks: normalizeMarks(moved, plain) };
}

/** Turns typed syntax into trimmed plain text and marks. A text without syntax comes back untouched. */
export function resolveTypedSyntax(text: string, marks: readonly TextMark[], storedText = ""): MarkedText {
  const syntax = parseTypedSyntax(text, marks, storedText);
  if (syntax.hidden.length + syntax.marks.length + syntax.bullets.length === 0) {
    return { text, marks: marks.map((mark) => ({ ...mark })) };
  }
  const plain = withoutSyntax(text, marks, syntax);
  return trimWithMarks(plain.text, plain.marks);
}

/** Resolves emphasis alone, as titles take it. Pairs may span lines, and nothing is trimmed. */
export function resolveInlineSyntax(text: string): MarkedText {
  const syntax = noSyntax();
  readEmphasis({ text, isNew: () => true, found: syntax }, 0, text.length);
  return syntax.hidden.length === 0 ? { text, marks: [] } : withoutSyntax(text, [], syntax);
}
