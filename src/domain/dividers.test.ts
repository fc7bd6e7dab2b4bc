/*
 * Checks which lines count as dividers and how marked text is cut at them.
 */
import { expect, test } from "vitest";
import { marksOf } from "@/testing/marks";
import { dividerStyle, splitDividers } from "./dividers";

test("dots and low lines make dividers", () => {
  // Trimming takes the "\r" off "__"; dots mixed with an ellipsis match neither pattern.
  const lines = ["...", " …… ", "__\r", "..", ". . .", "...…", "_"];
  expect(lines.map(dividerStyle)).toEqual(["dotted", "dotted", "solid", null, null, null, null]);
});

test("a text is cut at its dividers, with its marks", () => {
  expect(splitDividers("a...\nb")).toBeNull();
  // "bc" starts at 12, so bold 0-13 reaches only its "b" and becomes 0-1. Of the two line breaks
  // before "...", only the last one goes.
  expect(splitDividers("__\na\n\n...\n…\nbc\n__", marksOf("bold 0-13"))).toEqual([
    { kind: "divider", style: "solid" },
    { kind: "text", text: "a\n", marks: marksOf("bold 0-2") },
    { kind: "divider", style: "dotted" },
    { kind: "divider", style: "dotted" },
    { kind: "text", text: "bc", marks: marksOf("bold 0-1") },
    { kind: "divider", style: "solid" },
  ]);
  expect(splitDividers("a\n...\n__", marksOf("codeblock 0-1, codeblock 2-5, monospace 6-8"))).toBeNull();
});
