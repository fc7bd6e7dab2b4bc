/*
 * Checks how a combined text is split into blocks, and how attachments and sources find their
 * place in it again. The cases give offsets into the whole text or indexes of blocks. One test
 * ties the stored summary lines to what the interface says today, so a changed wording in one of
 * the tables fails here until its form is stored too.
 */
import { expect, test } from "vitest";
import { MAX_MESSAGE_ASSETS } from "@/domain";
import { mediaSummary } from "@/message/mediaLabels";
import { en } from "@/strings/tables/en";
import { es } from "@/strings/tables/es";
import { ja } from "@/strings/tables/ja";
import { pt } from "@/strings/tables/pt";
import { ru } from "@/strings/tables/ru";
import { zh } from "@/strings/tables/zh";
import { sampleAsset } from "@/testing/sampleMessages";
import { anchorMergedAssets, mergedBlocks, mergedSourceRange, withoutSummaryLine } from "./mergedText";
import { storedSummaries } from "./storedSummaries";

// Spaces and tabs between line breaks belong to the separator, and a separator at the end leaves
// an empty last block, here at 9.
test.each([
  ["a\nb", ["0 a\nb"]],
  ["a\n\nb", ["0 a", "3 b"]],
  ["a\n \t\n\nb\n\n", ["0 a", "6 b", "9 "]],
])("the blocks of %j", (text, expected) => {
  expect(mergedBlocks(text).map(({ start, part }) => `${start} ${part}`)).toEqual(expected);
});

// The emoji counts as two code units, so the line is 8 long: the rest starts at 10 + 8 + 1 = 19,
// or at 18 without a line break. A line that merely begins like a summary stays.
test.each([
  ["📸 Photo\nlake", { part: "lake", start: 19 }],
  ["📸 Photo", { part: "", start: 18 }],
  ["📸 Photo of a lake", { part: "📸 Photo of a lake", start: 10 }],
])("%j without its summary line", (part, expected) => {
  expect(withoutSummaryLine({ part, start: 10 }, ["📸 Photo"])).toEqual(expected);
});

const photo = (id: string, text = "") => ({ messageId: id, text, assets: [sampleAsset({ id })] });

test.each([
  ["each in its own block", "📸 Photo\na\n\nb\n\n📸 Photo\n\nc", [0, 2]],
  [
    "also in the words of another language",
    `${mediaSummary(photo("").assets, ru)}\n\n${mediaSummary(photo("").assets, ru)}\n\nc`,
    [0, 1],
  ],
  ["in the last block when the text doesn't name them", "📸 Photo\n\nb\n\nc", [0, 2]],
])("attachments stand %s", (_, text, [first, second]) => {
  const anchored = anchorMergedAssets(text, mergedBlocks(text), [photo("one"), photo("two")]);
  expect([...anchored]).toEqual([
    [first, [photo("one")]],
    [second, [photo("two")]],
  ]);
});

// Two blocks announce attachments but one source is left, so the summary is matched together with
// the text below it. The trailing space in "hill " is trimmed before that.
test.each([
  ["with a text", "📸 Photo\nlake\n\n📸 Photo\nhill", photo("hill", "hill ")],
  ["without one", "📸 Photo\nlake\n\n📸 Photo", photo("hill")],
])("an attachment %s keeps its place when the source before it has gone", (_, text, hill) => {
  expect([...anchorMergedAssets(text, mergedBlocks(text), [hill])]).toEqual([[1, [hill]]]);
});

test("attachments are found under what any language says of them today, and under older plurals", () => {
  for (let count = 1; count <= MAX_MESSAGE_ASSETS; count++) {
    const groups = [["image"], ["gif"], ["video"], ["file"], ["image", "video"], ["image", "file"]] as const;
    // A mixture needs two attachments, so a count of 1 takes just the first four groups.
    for (const kinds of groups.slice(0, count === 1 ? 4 : undefined)) {
      const assets = Array.from({ length: count }, (_, at) =>
        sampleAsset({ id: `${at}`, kind: kinds[at % kinds.length], displayName: "" }),
      );
      for (const table of [en, es, ja, pt, ru, zh])
        expect(storedSummaries({ assets })).toContain(mediaSummary(assets, table));
    }
  }
  const files = [1, 2, 3, 4, 5].map((id) => sampleAsset({ id: `${id}`, kind: "file" }));
  // Five takes another plural in Russian, yet this form must still be recognised in texts that
  // hold it.
  expect(storedSummaries({ assets: files })).toContain("📄 5 файла");
});

// The second "ab" is looked for after the first, hence 4. Missing and empty sources don't move the
// search on, and an empty source or an index past the list has no range.
test.each([
  [["ab", "ab"], 1, { start: 4, end: 6 }],
  [["gone", "", "ab"], 2, { start: 0, end: 2 }],
  [["ab", ""], 1, null],
  [["ab"], 1, null],
])("among the sources %j, number %s stands at %j", (sources, index, expected) => {
  expect(mergedSourceRange("ab\n\nab", sources, index)).toEqual(expected);
});
