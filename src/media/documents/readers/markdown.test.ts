/*
 * Compares what readMarkdown makes of small sources with the expected text and marks, then feeds
 * it lines of a million characters and more, on which a scan that starts over at each position
 * would not finish in reasonable time. The last test calls parseInline directly, since
 * readMarkdown would clip the tail it looks at.
 */
import { expect, test } from "vitest";
import { marksOf } from "@/testing/marks";
import { readMarkdown } from "./markdown";
import { parseInline } from "./markdownInline";

// Each row holds the source, the text shown and the marks as start-end, with the end exclusive.
// Positions count UTF-16 units: "𠀀" takes two, which puts the "b" of the third row at 23.
test.for([
  ["*a **b** c*", "a b c", "italic 0-5, bold 2-3"],
  ["***x***", "*x*", "bold 0-2"],
  ["snake_case_name 𠀀_a_ a*b*c", "snake_case_name 𠀀_a_ abc", "italic 23-24"],
  ["~~a~~ ==b== ~c~ =d= * e*", "a b ~c~ =d= * e*", "strike 0-1, highlight 2-3"],
  ["`*a*` ``b`c`` `d", "*a* b`c `d", "monospace 0-3, monospace 4-7"],
  ["`a``b`", "`a``b`", ""],
  ["\\*a\\* \\q", "*a* \\q", ""],
  ['[a](b "c") ![d]() <https://e.f> <g>', "a d https://e.f <g>", ""],
  ["[a]b](c) [d](e f)", "[a]b](c) [d](e f)", ""],
  ["[**a**](b_c) d_", "a d_", "bold 0-1"],
  ["[![Build](a.svg)](https://b) [![a](b) c](d) [![e](f)]", "Build a c [e]", ""],
  [
    "## Title ## \n#word\n####### x\n# \n#### C#",
    "Title\n#word\n####### x\n\nC#",
    "heading2 0-5, heading3 23-25",
  ],
  ["> > a\n>\nb\n===", "a\n\nb\n===", "quote 0-1"],
  ["\t* *a*\n+ b\n1)\tc\n- - -\n* * *", "  - a\n- b\n1)  c\n- - -\n* * *", "italic 4-5"],
  [
    "```js\n *a*\n\n~~~\n````\nb\n~~~~\n~~~",
    " *a*\n\n~~~\nb\n~~~",
    "codeblock 0-4, codeblock 6-9, codeblock 12-15",
  ],
  ["```a b```\n*c*\n~~~ `\nd", "a b\nc\nd", "monospace 0-3, italic 4-5, codeblock 6-7"],
  ["\uFEFFa\r\nb\rc\n", "a\nb\nc\n", ""],
] as const)("%j", ([source, text, marks]) => {
  expect(readMarkdown(source)).toEqual({ text, marks: marksOf(marks), clipped: false });
});

// Any of these would take hours if a search began anew at every position.
const MILLION = 1_000_000;
/**
 * repeat() drops the fraction of the count, so a piece of three characters gives 999,999 units.
 */
const repeated = (piece: string) => piece.repeat(MILLION / piece.length);
/**
 * A thousand runs that shrink from 1001 backticks to 2, so that none of them finds a later one of
 * its own length among these.
 */
const shrinkingRuns = Array.from({ length: 1000 }, (_, index) => "`".repeat(1001 - index)).join(" ");

test.for<[string, string]>([
  ["brackets", repeated("[")],
  ["destinations", repeated("[](")],
  ["destinations before blanks", repeated("[a](") + repeated(" ")],
  ["addresses", repeated("<http://a")],
  ["delimiters that never pair", repeated(" _a") + repeated("a* ")],
  ["backticks", `a${shrinkingRuns}${repeated(" `")} ${"`".repeat(1002)}`],
  ["backticks that open no fence", `${repeated("`")}a\`${repeated("b")}`],
  ["blanks in a heading", `# a${repeated(" ")}b`],
  ["blanks in a rule", `-${repeated(" ")}-${repeated(" ")}-${repeated(" ")}${repeated("a")}`],
])("a line of %s is read in one pass", ([, line]) => {
  // The flag only proves that the line outgrew the limit. A search that is too slow shows in the
  // time the test takes.
  expect(readMarkdown(line).clipped).toBe(true);
});

test("a line is resolved only somewhat beyond the limit, which counts what is shown", () => {
  expect(parseInline(repeated("*a* ")).text.endsWith("*a* ")).toBe(true);
  // The long address is cut from the text and doesn't count towards the bound, so the emphasis
  // after it is still resolved.
  expect(readMarkdown(`![a](data:${repeated("b")}) *c*`).text).toBe("a c");
});
