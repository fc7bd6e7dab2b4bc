/*
 * Checks the three pure steps behind combining messages: the text offered at first, the order of
 * the originals beside a finished combination, and the size and place of the card. Each test feeds
 * plain values in and compares the result, with no database or rendering.
 */
import { expect, test } from "vitest";
import type { MergeProvenance } from "@/repositories/client";
import { en } from "@/strings/tables/en";
import { marksOf } from "@/testing/marks";
import { sampleAsset } from "@/testing/sampleMessages";
import { prefillCombined } from "./combinedText";
import { provenanceCards } from "./provenanceCards";
import { revealGeometry } from "./revealGeometry";

test("the prefilled text names attachments, skips what is blank, and carries marks in UTF-16 units", () => {
  const assets = [sampleAsset()];
  const sources = [
    { text: "a" },
    { text: "  " },
    { text: "", assets },
    { text: " bold", marks: marksOf("bold 1-5"), assets },
  ];
  // Both photo lines take 8 units, as the emoji counts for two. With the "a" and the breaks, 22
  // units precede "bold", so its mark moves from 1-5 to 22-26 once the leading space is trimmed.
  expect(prefillCombined(sources, en)).toEqual({
    text: "a\n\n📸 Photo\n\n📸 Photo\nbold",
    marks: marksOf("bold 22-26"),
  });
});

test.each([
  [300, 326 / 730, 460],
  [100, 0.24, 610.8],
  [600, 0.62, 333.4],
  [null, 0.62, 333.4],
])("a content %s high lifts the card by %d and begins at %d", (contentHeight, fraction, slotTop) => {
  // For 300 the shrinking frees 24, so (300 + 30 + 20 - 24) / 730 gives 326 / 730, and the slot
  // begins at 800 - 326 - 24 + 10 = 460.
  expect(revealGeometry({ height: 800, insets: { top: 40, bottom: 30 } }, contentHeight)).toEqual({
    fraction: expect.closeTo(fraction),
    slotTop: expect.closeTo(slotTop),
  });
});

test.each([
  ["kept", "2 3 0 1 removed"],
  ["kept\n\ncut", "1 2 3 0"],
  [undefined, "1 2 3 0"],
])("against the combined text %j the originals stand as %s", (combined, order) => {
  // One deleted, one written out of the text, a photo alone, and one that still stands.
  const sources = [null, { text: "cut" }, { text: null }, { text: "kept" }].map((message) => ({ message }));
  const cards = provenanceCards({ sources } as MergeProvenance, combined);
  expect(cards.map(({ index, removed }) => `${index}${removed ? " removed" : ""}`).join(" ")).toBe(order);
});
