/*
 * Checks how the looks of several marks on one run combine into one style.
 */
import { expect, test } from "vitest";
import type { TextMarkType } from "@/domain";
import { type MarkStyle, markStyle } from "./markStyle";

test.each<[TextMarkType[], MarkStyle]>([
  [[], {}],
  [["heading", "heading2"], { fontSize: 24, lineHeight: 29, fontWeight: "bold" }],
  [["heading3"], { fontSize: 20, lineHeight: 25, fontWeight: "bold" }],
  [["bold", "underline", "strike"], { fontWeight: "bold", textDecorationLine: "underline line-through" }],
  [["quote"], { fontStyle: "italic", backgroundColor: "overlay" }],
  [
    ["highlight", "codeblock"],
    { fontFamily: "monospace", backgroundColor: "fill", color: "ink", forcedColorAdjust: "none" },
  ],
])("the style of %j", (types, expected) => {
  // The first heading adds 4 to both numbers, giving 24 and 29, and wins over the second.
  // "overlay", "fill" and "ink" are plain words, so a result shows which argument it came from.
  const base = { fontSize: 20, lineHeight: 25 };
  expect(markStyle(types, "overlay", base, { fill: "fill", text: "ink" })).toEqual(expected);
});
