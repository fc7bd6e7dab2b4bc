import { headingLevel, isBlockMarkType, linesOf, type TextMark, toRuns } from "@/domain";

/** In the order in which they open. */
const WRAPS = [
  { type: "bold", open: "**", close: "**" },
  { type: "italic", open: "*", close: "*" },
  { type: "underline", open: "<u>", close: "</u>" },
  { type: "strike", open: "~~", close: "~~" },
  { type: "highlight", open: "==", close: "==" },
] as const;

type Wrap = (typeof WRAPS)[number];

const FENCE = "```";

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
    for (const wrap of [...closed, ...wanted]) {
      if (!wanted.includes(wrap) || stack.includes(wrap)) continue;
      stack.push(wrap);
      rendered += wrap.open;
    }
    rendered += run.types.includes("monospace") ? `\`${run.text.replaceAll("`", "'")}\`` : run.text;
  }
  return rendered + closing(stack);
}

function linePrefix(blockType = ""): string {
  const level = headingLevel(blockType);
  if (level > 0) return `${"#".repeat(level)} `;
  return blockType === "quote" ? "> " : "";
}

/** A message as Markdown, to be read by a person. What was typed is not escaped. */
export function renderMarkedText(text: string, marks: readonly TextMark[]): string {
  const blocks = marks.filter((mark) => isBlockMarkType(mark.type));
  if (blocks.length === 0) return renderInline(text, marks);

  const lines: string[] = [];
  let fenced = false;
  for (const { text: line, start, end } of linesOf(text)) {
    const overlaps = (mark: TextMark) => mark.start < end && mark.end > start;
    const block = blocks.find((mark) => overlaps(mark) && mark.start <= start)?.type;
    if (fenced !== (block === "codeblock")) {
      fenced = !fenced;
      lines.push(FENCE);
    }
    const inline = marks
      .filter((mark) => !isBlockMarkType(mark.type) && overlaps(mark))
      .map((mark) => ({
        type: mark.type,
        start: Math.max(mark.start, start) - start,
        end: Math.min(mark.end, end) - start,
      }));
    lines.push(fenced ? line : linePrefix(block) + renderInline(line, inline));
  }
  if (fenced) lines.push(FENCE);
  return lines.join("\n");
}
