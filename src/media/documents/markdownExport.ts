import { isBlockMarkType, normalizeMarks, splitGraphemes, TEXT_MARKS, type TextMark } from "@/domain";

// File systems allow 255 bytes; the rest is left for the ending and for the number of a second download.
const MAX_NAME_BYTES = 200;

interface Marker {
  text: string;
  at: number;
  closes: boolean;
  /** The length of its mark. */
  span: number;
  /** Over one range, the lower one stands outside. */
  rank: number;
}

function byPlace(a: Marker, b: Marker): number {
  if (a.at !== b.at) return a.at - b.at;
  if (a.closes !== b.closes) return a.closes ? -1 : 1;
  const outerFirst = b.span - a.span || a.rank - b.rank;
  return a.closes ? -outerFirst : outerFirst;
}

/** Markdown ignores a marker that has white space on its inner side, so the range shrinks to its words. */
function markersOf(line: string, mark: TextMark): Marker[] {
  const text = TEXT_MARKS[mark.type].markdown;
  const covered = line.slice(mark.start, mark.end);
  const span = covered.trim().length;
  if (isBlockMarkType(mark.type) || typeof text !== "string" || span === 0) return [];
  const rank = mark.type === "highlight" ? -1 : TEXT_MARKS[mark.type].rank;
  const start = mark.end - covered.trimStart().length;
  return [
    { text, at: start, closes: false, span, rank },
    { text, at: start + span, closes: true, span, rank },
  ];
}

function lineToMarkdown(line: string, marks: readonly TextMark[]): string {
  if (marks.some(({ type }) => type === "codeblock")) return TEXT_MARKS.codeblock.markdown + line;
  let written = "";
  for (const { type } of marks) if (isBlockMarkType(type)) written = TEXT_MARKS[type].markdown;
  let position = 0;
  for (const marker of marks.flatMap((mark) => markersOf(line, mark)).sort(byPlace)) {
    written += line.slice(position, marker.at) + marker.text;
    position = marker.at;
  }
  return written + line.slice(position);
}

/** The text with its marks written as Markdown, line for line. Nothing in the text is escaped. */
export function marksToMarkdown(text: string, marks: readonly TextMark[]): string {
  if (marks.length === 0) return text;
  const waiting = normalizeMarks(marks, text).reverse();
  let open: TextMark[] = [];
  let next = 0;
  return text
    .split("\n")
    .map((line) => {
      const start = next;
      const end = start + line.length;
      next = end + 1;
      if (line === "") return line;
      for (let mark = waiting.at(-1); mark && mark.start < end; mark = waiting.at(-1)) {
        open.push(mark);
        waiting.pop();
      }
      open = open.filter((mark) => mark.end > start);
      const onLine = open.map((mark) => ({
        type: mark.type,
        start: Math.max(mark.start, start) - start,
        end: Math.min(mark.end, end) - start,
      }));
      return lineToMarkdown(line, onLine);
    })
    .join("\n");
}

function cutToBytes(name: string): string {
  const encoder = new TextEncoder();
  let kept = "";
  for (const grapheme of splitGraphemes(name)) {
    if (encoder.encode(kept + grapheme).length > MAX_NAME_BYTES) break;
    kept += grapheme;
  }
  return kept;
}

/** A name that every file system takes: the whole title, and the ending. */
export function titledFileName(title: string, ending: string): string {
  const safe = title.replace(/[\\/:*?"<>|]+/g, "-");
  return `${cutToBytes(safe.trim()).trimEnd() || "document"}.${ending}`;
}
