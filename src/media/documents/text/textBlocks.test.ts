/*
 * Checks where a text is cut into blocks and how marks are moved into them.
 */
import { expect, test } from "vitest";
import { marksOf } from "@/testing/marks";
import { marksByBlock, textBlocks } from "./textBlocks";

// The last number is what remains after the final cut: a closing line feed leaves an empty block
// after a long paragraph. In the pairs, 4000 would split an emoji, hence 3999.
test.for<[string, string, number[]]>([
  ["short lines", "a\n\nb\n", [5]],
  ["paragraphs", `${"a".repeat(300)}\nb\n${"c".repeat(300)}\n`, [300, 302, 0]],
  ["empty lines", "\n".repeat(17), [7, 7, 1]],
  ["a line of words without end", "word ".repeat(1700), [4000, 4000, 500]],
  ["a line of pairs without a blank", `a${"😀".repeat(2500)}`, [3999, 1002]],
])("the blocks of %s", ([, text, lengths]) => {
  expect(textBlocks(text).map(({ start, end }) => end - start)).toEqual(lengths);
});

test("a mark is shared out among the blocks that it touches", () => {
  // Offsets 9 and 19 are line feeds outside the blocks.
  const blocks = [0, 10, 20].map((start) => ({ start, end: start + 9 }));
  expect([...marksByBlock(blocks, marksOf("highlight 5-22, bold 9-12"))]).toEqual([
    [0, marksOf("highlight 5-9")],
    [1, marksOf("highlight 0-9, bold 0-2")],
    [2, marksOf("highlight 0-2")],
  ]);
});
