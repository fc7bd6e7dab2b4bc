/*
 * Turns a text and its marks, which are ranges of offsets, into Markdown. Without block marks the
 * whole text goes through the inline renderer at once. Otherwise it is taken line by line: code
 * lines are fenced and left as they are, and other lines get their prefix and the inline marks cut
 * to fit them.
 */
import { INLINE_MARK_TYPES, isBlockMarkType, linesOf, TEXT_MARKS, type TextMark, toRuns } from "@/domain";

/** In the order in which they open. Code stands within all of them, and is written apart. */
const WRAPS = INLINE_MARK_TYPES.filter((type) => type !== "monospace").map((type) => {
  const { markdown } = TEXT_MARKS[type];
  if (typeof markdown === "string") return { type, open: markdown, close: markdown };
  return { type, open: `<${markdown.element}>`, close: `</${markdown.element}>` };
});

type Wrap = (typeof WRAPS)[number];

const FENCE = "```";

/**
 * Each closing delimiter is put before those already there, so the wrap opened last closes first.
 */
const closing = (wraps: readonly Wrap[]) => wraps.reduce((text, wrap) => wrap.close + text, "");

function renderInline(text: string, marks: readonly TextMark[]): string {
  if (marks.length === 0) return text;
  const stack: Wrap[] = [];
  let rendered = "";
  for (const run of toRuns(text, marks)) {
    const wanted = WRAPS.filter((wrap) => run.types.includes(wrap.type));
    // Delimiters must nest: what lies above an ending mark closes with it and opens again.
    const firstEnded = stack.findIndex((wrap) => !wanted.includes(wrap));
    const closed = firstEnded < 0 ? [] : stack.splice(firstEnded);
    rendered += closing(closed);
    // Say A covers 0 to 4 and B, opened inside it, 2 to 6. At 4 both close, B before A, and then B
    // alone opens again.
    for (const wrap of [...closed, ...wanted]) {
      if (!wanted.includes(wrap) || stack.includes(wrap)) continue;
      stack.push(wrap);
      rendered += wrap.open;
    }
    // A backtick in the text would end the code early, so it becomes an apostrophe.
    rendered += run.types.includes("monospace") ? `\`${run.text.replaceAll("`", "'")}\`` : run.text;
  }
  return rendered + closing(stack);
}

/** A message as Markdown, to be read by a person. What was typed is not escaped. */
export function renderMarkedText(text: string, marks: readonly TextMark[]): string {
  const blocks = marks.filter((mark) => isBlockMarkType(mark.type));
  if (blocks.length === 0) return renderInline(text, marks);

  const lines: string[] = [];
  let fenced = false;
  for (const { text: line, start, end } of linesOf(text)) {
    const overlaps = (mark: TextMark) => mark.start < end && mark.end > start;
    // A block mark that begins in the middle of a line has no effect on that line.
    const block = blocks.find((mark) => overlaps(mark) && mark.start <= start)?.type;
    if (fenced !== (block === "codeblock")) {
      fenced = !fenced;
      lines.push(FENCE);
    }
    // Offsets now count from the start of the line: a mark from 3 to 12 on a line from 5 to 10
    // becomes 0 to 5.
    const inline = marks
      .filter((mark) => !isBlockMarkType(mark.type) && overlaps(mark))
      .map((mark) => ({
        type: mark.type,
        start: Math.max(mark.start, start) - start,
        end: Math.min(mark.end, end) - start,
      }));
    const prefix = isBlockMarkType(block) ? TEXT_MARKS[block].markdown : "";
    lines.push(fenced ? line : prefix + renderInline(line, inline));
  }
  if (fenced) lines.push(FENCE);
  return lines.join("\n");
}
