import { sliceMarks } from "./marks";
import type { TextMark } from "./markTypes";
import { linesOf } from "./text";

export type DividerStyle = "dotted" | "solid";
export type DividerSegment =
  { kind: "text"; text: string; marks: TextMark[] } | { kind: "divider"; style: DividerStyle };

/** The rule that a line of dots or low lines stands for, or null for any other line. */
export function dividerStyle(line: string): DividerStyle | null {
  const content = line.trim();
  if (/^(?:\.{3,}|…+)$/.test(content)) return "dotted";
  return /^_{2,}$/.test(content) ? "solid" : null;
}

/** Cuts marked text at its divider lines, which code has none of. Null without any. */
export function splitDividers(text: string, marks: readonly TextMark[] = []): DividerSegment[] | null {
  const segments: DividerSegment[] = [];
  let start = 0;
  const closeText = (limit: number) => {
    const end = text[limit - 1] === "\n" ? limit - 1 : limit;
    if (end > start)
      segments.push({ kind: "text", text: text.slice(start, end), marks: sliceMarks(marks, { start, end }) });
  };
  const code = marks.filter(({ type }) => type === "codeblock" || type === "monospace");
  for (const line of linesOf(text)) {
    const style = dividerStyle(line.text);
    if (!style || code.some(({ start, end }) => start < line.end && end > line.start)) continue;
    closeText(line.start);
    segments.push({ kind: "divider", style });
    start = line.end + 1;
  }
  if (segments.length === 0) return null;
  closeText(text.length);
  return segments;
}
