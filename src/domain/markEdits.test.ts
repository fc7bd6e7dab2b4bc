/*
 * Checks that formatting marks stay on the right characters while their text is edited, trimmed or
 * collapsed. Tables give exact results for single changes; a long random run then feeds each
 * result into the next edit and tests the rules that any mark list must keep, along with storage,
 * runs and grapheme splitting.
 */
import { expect, test } from "vitest";
import { marksOf } from "@/testing/marks";
import { createRandom } from "@/testing/random";
import { splitGraphemes, splitGraphemesFallback } from "./graphemes";
import { adjustMarksForEdit, collapseWithMarks, trimWithMarks } from "./markEdits";
import { parseMarks, serializeMarks } from "./markJson";
import { toRuns } from "./markRuns";
import { toggleMark } from "./marks";
import {
  isBlockMarkType,
  type MarkedText,
  TEXT_MARK_TYPES,
  type TextMark,
  type TextMarkType,
} from "./markTypes";
import { snapOffset } from "./text";
import { resolveTypedSyntax } from "./typedSyntax";

// Rows hold the old text, its marks, the new text, the expected marks and, optionally, the active
// types. From "abcdef" to "abef" the edit removes 2-4: bold 1-3 is cut to 1-2, and italic 3-6
// moves to 2-4. The emoji rows share one half of a surrogate pair, yet the whole character must
// count as replaced.
test.each<[string, string, string, string, TextMarkType[]?]>([
  ["hello", "bold 0-5", "hello!", "bold 0-6"],
  ["hello", "bold 0-5", "!hello", "bold 1-6"],
  ["hello", "bold 0-5", "he!llo", "bold 0-6"],
  ["hello", "bold 0-5", "hello!", "bold 0-5", []],
  ["hello", "bold 0-5", "he!llo", "bold 0-2, italic 2-3, bold 3-6", ["italic"]],
  ["abcdef", "bold 2-4", "abXYef", ""],
  ["abcdef", "bold 2-4", "acdef", "bold 1-3"],
  ["abcdef", "bold 1-3, italic 3-6", "abef", "bold 1-2, italic 2-4"],
  ["aa", "bold 0-2", "aaa", "bold 0-3"],
  ["😀", "bold 0-2", "😁", ""],
  ["\u{1F600}a", "bold 0-3", "\u{1FA00}a", "bold 2-3"],
  ["Title", "heading 0-5", "Title\n", "heading 0-5"],
  ["Title", "heading 0-5", "Title ab\ncd", "heading 0-8"],
])("%j with %s becoming %j has %j", (previous, marks, next, expected, active) => {
  // A missing list stays undefined, so inserted text inherits the types before it; an empty list
  // becomes an empty set, which leaves inserted text unmarked.
  expect(adjustMarksForEdit(marksOf(marks), previous, next, active && new Set(active))).toEqual(
    marksOf(expected),
  );
});

// In "a   b" the three blanks all map to offset 1 and "b" to 2, so strike 2-5 becomes 1-3.
test.each([
  [trimWithMarks, "  ab", "bold 0-1, italic 2-3", "ab", "italic 0-1"],
  [trimWithMarks, "ab\uFEFF ", "bold 1-4", "ab", "bold 1-2"],
  [collapseWithMarks, "a   b", "bold 0-2, italic 1-4, strike 2-5", "a b", "bold 0-1, italic 1-2, strike 1-3"],
  [collapseWithMarks, "\n a\n\nb ", "bold 0-7", "a b", "bold 0-3"],
])("marks follow white space that is removed (%#)", (tidy, text, marks, expectedText, expected) => {
  expect(tidy(text, marksOf(marks))).toEqual({ text: expectedText, marks: marksOf(expected) });
});

/**
 * Returns the marks that break a rule: a range must be non-empty, lie within the text and split no
 * surrogate pair, and a block mark may not cover a line feed. Marks are ordered by start, and two
 * of one type may neither overlap nor touch.
 */
function faultsOf({ text, marks }: MarkedText): TextMark[] {
  return marks.filter(({ start, end, type }, index) => {
    const covered = text.slice(start, end);
    const earlier = marks.slice(0, index);
    return (
      !(start >= 0 && start < end && end <= text.length && covered.isWellFormed()) ||
      (isBlockMarkType(type) && covered.includes("\n")) ||
      earlier.some((other) => other.start > start || (other.type === type && other.end >= start))
    );
  });
}

test("10,000 random edits keep marks normalised, and runs and graphemes join back to the text", () => {
  const random = createRandom(7);
  const pieces = [
    "a",
    "word",
    " ",
    "\n",
    "😀",
    "😁",
    "👩‍👩‍👧",
    "🇧🇷",
    "e\u0301",
    "한",
    "*",
    "_",
    "`",
    "# ",
    "> ",
    "- ",
    "\n```\n",
  ];
  let text = "";
  let marks: TextMark[] = [];
  for (let step = 0; step < 10_000; step++) {
    const start = snapOffset(text, random.below(text.length + 1), "down");
    // Past 60 units up to 19 are removed instead of 2, which keeps the text short.
    const end = snapOffset(text, start + random.below(text.length > 60 ? 20 : 3), "up");
    const type = random.pick(TEXT_MARK_TYPES);
    const inserted = Array.from({ length: random.below(3) }, () => random.pick(pieces)).join("");
    const next = text.slice(0, start) + inserted + text.slice(end);
    // Two of the three choices are undefined, so inheriting types is tried more often than setting
    // them.
    marks = adjustMarksForEdit(marks, text, next, random.pick([undefined, undefined, new Set([type])]));
    text = next;
    expect(faultsOf({ text, marks })).toEqual([]);
    // These offsets aren't snapped or ordered, so the range may be reversed, empty, past the end
    // or inside a surrogate pair; the result must still be normalised.
    marks = toggleMark(
      marks,
      { start: random.below(text.length), end: random.below(text.length + 2) },
      type,
      text,
    );

    // Each form is checked against its own text, since resolving syntax and collapsing both change
    // it.
    const forms = [{ text, marks }, resolveTypedSyntax(text, marks), collapseWithMarks(text, marks)];
    expect(forms.flatMap(faultsOf)).toEqual([]);
    expect(parseMarks(serializeMarks(marks), text)).toEqual(marks);
    const splits = [
      toRuns(text, marks).map((run) => run.text),
      splitGraphemes(text),
      splitGraphemesFallback(text),
    ];
    expect(splits.map((split) => split.join(""))).toEqual([text, text, text]);
  }
}, 60_000);
