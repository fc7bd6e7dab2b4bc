import { readEmphasis, type TypedSyntax } from "./inlineSyntax";
import { trimWithMarks } from "./markEdits";
import { normalizeMarks } from "./marks";
import type { MarkedText, TextMark } from "./markTypes";
import { isFenceLine, maskCode, readHeadingOpener, readQuote } from "./syntaxRules";
import { linesOf, type TextRange } from "./text";

export type { TypedSyntax };

const noSyntax = (): TypedSyntax => ({ hidden: [], marks: [], bullets: [] });

function readHeading(text: string, title: TextRange, level: number, found: TypedSyntax): void {
  const { start, end } = title;
  const closer = /#{1,3}/.exec(text.slice(start, end));
  const titleEnd = closer ? start + closer.index : end;
  const rest = titleEnd + (closer?.[0].length ?? 0);
  if (closer) found.hidden.push({ start: titleEnd, end: rest });
  const type = level === 1 ? "heading" : level === 2 ? "heading2" : "heading3";
  found.marks.push({ start, end: start + text.slice(start, titleEnd).trimEnd().length, type });
  readEmphasis(text, start, titleEnd, found);
  readEmphasis(text, rest, end, found);
}

function readLine(text: string, { start, end }: TextRange, found: TypedSyntax): void {
  const line = text.slice(start, end);
  const heading = readHeadingOpener(line);
  if (heading) {
    const titleStart = start + heading.titleStart;
    found.hidden.push({ start, end: titleStart });
    readHeading(text, { start: titleStart, end }, heading.signs.length, found);
  } else if (readQuote(line) !== null) {
    found.hidden.push({ start, end: start + 2 });
    if (end > start + 2) found.marks.push({ start: start + 2, end, type: "quote" });
    readEmphasis(text, start + 2, end, found);
  } else if (/^[-*] /.test(line)) {
    found.bullets.push(start);
    readEmphasis(text, start + 2, end, found);
  } else {
    readEmphasis(text, start, end, found);
  }
}

/** Finds the syntax in a text. Give its marks: nothing is read where "codeblock" or "monospace" covers it. */
export function parseTypedSyntax(text: string, marks: readonly TextMark[] = []): TypedSyntax {
  const readable = maskCode(text, marks);
  const found = noSyntax();
  let inFence = false;
  for (const line of linesOf(readable)) {
    const { start, end } = line;
    if (isFenceLine(line.text)) {
      found.hidden.push({ start, end: Math.min(end + 1, text.length) });
      inFence = !inFence;
    } else if (!inFence) {
      readLine(readable, line, found);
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
export function resolveTypedSyntax(text: string, marks: readonly TextMark[]): MarkedText {
  const syntax = parseTypedSyntax(text, marks);
  if (syntax.hidden.length + syntax.marks.length + syntax.bullets.length === 0) {
    return { text, marks: marks.map((mark) => ({ ...mark })) };
  }
  const plain = withoutSyntax(text, marks, syntax);
  return trimWithMarks(plain.text, plain.marks);
}

/** Resolves emphasis alone, as titles take it. Pairs may span lines, and nothing is trimmed. */
export function resolveInlineSyntax(text: string): MarkedText {
  const syntax = noSyntax();
  readEmphasis(text, 0, text.length, syntax);
  return syntax.hidden.length === 0 ? { text, marks: [] } : withoutSyntax(text, [], syntax);
}
