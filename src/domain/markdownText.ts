import { createLineGuard, escapeWords, signsThatCount, withoutOuterPunctuation } from "./markdownEscapes";
import { rangesAt } from "./markRuns";
import { normalizeMarks, sliceMarks } from "./marks";
import { type BlockMarkType, isBlockMarkType, TEXT_MARKS, type TextMark } from "./markTypes";
import { linesOf } from "./text";

const FENCE = "```";

/** The signs around a mark. Code has signs of its own, which depend on its text. */
function signsOf(type: TextMark["type"], rich: boolean): [open: string, close: string] | null {
  const { markdown } = TEXT_MARKS[type];
  if (type === "monospace") return null;
  if (typeof markdown === "string") return [markdown, markdown];
  return rich ? [`<${markdown.element}>`, `</${markdown.element}>`] : null;
}

const longestRun = (text: string) =>
  (text.match(/`+/g) ?? []).reduce((longest, run) => Math.max(longest, run.length), 0);

/** Backticks within need a longer fence, and a blank between them and it. */
function codeSpan(code: string): string {
  const within = longestRun(code);
  const fence = "`".repeat(within + 1);
  return within > 0 ? `${fence} ${code} ${fence}` : fence + code + fence;
}

const rankOf = ({ type }: TextMark) => (type === "highlight" ? -1 : TEXT_MARKS[type].rank);
/** The mark that ends later stands outside, so that fewer are cut. */
const outerFirst = (a: TextMark, b: TextMark) => b.end - a.end || rankOf(a) - rankOf(b);

/**
 * Signs must nest, so a mark that reaches out of another closes with it and opens again. They must also touch
 * the words within, or readers show them: white space at the edge of a mark is left outside.
 */
function writeLine(
  line: string,
  marks: readonly TextMark[],
  rich: boolean,
  writeWords = (start: number, end: number, _isMarked: boolean) => line.slice(start, end),
): string {
  const bounds = new Set([...marks.flatMap(({ start, end }) => [start, end]), line.length]);
  const marksAt = rangesAt(marks);
  const open: { mark: TextMark; close: string }[] = [];
  const closeFrom = (index: number) => {
    const closed = open.splice(index).reverse();
    return closed.map(({ close }) => close).join("");
  };
  let written = "";
  let gap = "";
  let start = 0;
  for (const end of [...bounds].sort((a, b) => a - b)) {
    const covering = marksAt(start);
    const piece = line.slice(start, end);
    const words = piece.trim();
    const wordsAt = piece.indexOf(words);
    const wordsStart = start + wordsAt;
    start = end;
    const ended = open.findIndex(({ mark }) => !covering.includes(mark));
    if (ended >= 0) written += closeFrom(ended);
    if (words === "") {
      gap += piece;
      continue;
    }
    written += gap + piece.slice(0, wordsAt);
    gap = piece.slice(wordsAt + words.length);
    for (const mark of covering.toSorted(outerFirst)) {
      const signs = signsOf(mark.type, rich);
      if (!signs || open.some((each) => each.mark === mark)) continue;
      written += signs[0];
      open.push({ mark, close: signs[1] });
    }
    written += covering.some(({ type }) => type === "monospace")
      ? codeSpan(words)
      : writeWords(wordsStart, wordsStart + words.length, covering.length > 0);
  }
  return written + closeFrom(0) + gap;
}

/** Each line with the block that it belongs to, and its other marks. */
function* markedLines(text: string, marks: readonly TextMark[]) {
  const waiting = normalizeMarks(marks, text).reverse();
  let open: TextMark[] = [];
  for (const { text: line, start, end } of linesOf(text)) {
    for (let mark = waiting.at(-1); mark && mark.start < end; mark = waiting.at(-1)) {
      open.push(mark);
      waiting.pop();
    }
    open = open.filter((mark) => mark.end > start);
    const block = open.findLast(({ type }) => isBlockMarkType(type))?.type as BlockMarkType | undefined;
    const inline =
      block === "codeblock"
        ? []
        : sliceMarks(open, { start, end }).filter(({ type }) => !isBlockMarkType(type));
    yield { line, block, inline };
  }
}

/**
 * The text with its marks written as Markdown, line for line. Nothing in the text is escaped. If `rich`,
 * underlined text gets an HTML element, and blocks of code get fences, which are lines of their own.
 */
export function marksToMarkdown(
  text: string,
  marks: readonly TextMark[],
  { rich = false }: { rich?: boolean } = {},
): string {
  if (marks.length === 0) return text;
  let fenced = false;
  const written: string[] = [];
  for (const { line, block, inline } of markedLines(text, marks)) {
    const isCode = block === "codeblock";
    if (rich && fenced !== isCode) written.push(FENCE);
    fenced = isCode;
    const prefix = block && !(rich && isCode) ? TEXT_MARKS[block].markdown : "";
    written.push(prefix + writeLine(line, inline, rich));
  }
  if (rich && fenced) written.push(FENCE);
  return written.join("\n");
}

/** The same for other programs: a Markdown reader shows the text's own lines and words, whatever signs they hold. */
export function marksToShownMarkdown(text: string, marks: readonly TextMark[]): string {
  const signs = signsThatCount(text, marks);
  const fence = "`".repeat(Math.max(FENCE.length, longestRun(text) + 1));
  const written: string[] = [];
  let last: BlockMarkType | "text" | null = null;
  let guard = createLineGuard();
  for (const { line, block = "text", inline } of markedLines(text, marks)) {
    if (block !== last) {
      if (last === "codeblock") written.push(fence);
      // Else the line would go on with the quote.
      if (last === "quote" && block === "text" && line.trim() !== "") written.push("");
      if (block === "codeblock") written.push(fence);
      guard = createLineGuard();
    }
    last = block;
    if (block === "codeblock") {
      written.push(line);
      continue;
    }
    const shown = inline.flatMap((mark) => {
      if (mark.type === "monospace") return mark;
      const { start, end } = withoutOuterPunctuation(line, mark);
      return signsOf(mark.type, false) && start < end ? { ...mark, start, end } : [];
    });
    const words = writeLine(line, shown, false, (start, end, isMarked) =>
      escapeWords(line, { start, end }, signs, isMarked),
    );
    const prefix = block === "text" ? "" : TEXT_MARKS[block].markdown;
    if (block !== "text" && block !== "quote") {
      written.push(prefix + words.trim().replace(/(?<=^|\s)#+$/, "\\$&"));
      continue;
    }
    const { text: guarded, follows } = guard(words);
    if (follows === "line") written[written.length - 1] += "  ";
    if (follows === "gap") written.push(prefix.trimEnd());
    written.push((prefix + guarded).trimEnd());
  }
  if (last === "codeblock") written.push(fence);
  return written.join("\n");
}
