/*
 * Pins how marks are brought into their canonical form, changed, queried, cut into runs and
 * stored. `marksOf` turns short strings such as "bold 0-5" into marks, with the end exclusive. The
 * order within the expected lists matters, since they are compared as arrays.
 */
import { expect, test } from "vitest";
import { marksOf } from "@/testing/marks";
import { parseMarks, serializeMarks } from "./markJson";
import { toRuns } from "./markRuns";
import { isRangeMarked, normalizeMarks, toggleMark, typesAt } from "./marks";
import type { TextMark } from "./markTypes";

// The emoji takes two units, so bold 1-2 grows to 0-2: a start inside a pair moves down and an end
// moves up. Quote 1-9 loses the line feed at 2 and becomes two pieces, while bold runs on across
// it.
test.each([
  ["joins touching marks of a type", "abcde", "bold 3-5, bold 0-3", "bold 0-5"],
  ["lets types overlap", "abcde", "italic 1-4, bold 0-3", "bold 0-3, italic 1-4"],
  [
    "sorts highlight last",
    "ab",
    "highlight 0-1, codeblock 0-1, heading 0-2, bold 0-2",
    "bold 0-2, heading 0-2, codeblock 0-1, highlight 0-1",
  ],
  ["cuts block marks at line feeds", "ab\ncdefghij", "quote 1-9, bold 1-9", "bold 1-9, quote 1-2, quote 3-9"],
  ["drops a block mark over line feeds", "a\n\nb", "quote 1-3", ""],
  ["never splits a pair", "😀", "bold 1-2, italic 0-1", "bold 0-2, italic 0-2"],
  ["drops unknown types and empty marks", "ab", "blink 0-1, bold 1-1, bold 5-9", ""],
])("normalizeMarks %s", (_, text, given, expected) => {
  expect(normalizeMarks(marksOf(given), text)).toEqual(marksOf(expected));
});

// Bold 1.7-3.2 becomes 1-3 and then joins 3-4. An end of 99 is clamped to 5, but an infinite one
// drops its mark.
test("normalizeMarks floors and clamps bounds, and leaves its input alone", () => {
  const given: TextMark[] = [
    { start: 1.7, end: 3.2, type: "bold" },
    { start: 3, end: 4, type: "bold" },
    { start: -4, end: 99, type: "italic" },
    { start: 0, end: Number.POSITIVE_INFINITY, type: "strike" },
  ];
  // Joining changes the end of a kept mark in place, which must happen to a copy and not to the
  // caller's object.
  const before = structuredClone(given);
  expect(normalizeMarks(given, "abcde")).toEqual(marksOf("italic 0-5, bold 1-4"));
  expect(given).toEqual(before);
});

// Bold 0-2 and 2-4 cover 0-4 without a hole, so toggling removes them. With 0-2 and 3-4, unit 2 is
// bare, so toggling fills the range instead.
test.each([
  ["bold 0-6", 2, 4, "bold 0-2, bold 4-6"],
  ["bold 0-2", 0, 4, "bold 0-4"],
  ["bold 0-2, bold 2-4, italic 0-4", 0, 4, "italic 0-4"],
  ["bold 0-2, bold 3-4", 0, 4, "bold 0-4"],
  ["bold 0-6", 3, 3, "bold 0-6"],
])("toggling bold on %s over %i to %i", (given, start, end, expected) => {
  expect(toggleMark(marksOf(given), { start, end }, "bold", "abcdef")).toEqual(marksOf(expected));
});

test("a caret has the types of the unit before it, a range those that cover it", () => {
  const marks = marksOf("bold 0-2, bold 2-4, italic 1-3");
  const at = (start: number, end = start) => [...typesAt(marks, { start, end })];
  // At 1 italic hasn't begun for the caret, and at 3 it still counts, as its last unit stands
  // before the caret.
  expect([at(0), at(1), at(3), at(4), at(0, 4)]).toEqual([
    [],
    ["bold"],
    ["bold", "italic"],
    ["bold"],
    ["bold"],
  ]);
  expect(isRangeMarked(marks, { start: 1, end: 1 }, "bold")).toBe(false);
});

test("runs are cut at every mark and hidden range", () => {
  // The hidden range ends at 20 though the text has 11 units. Strict equality also demands that
  // visible runs have no `hidden` key at all.
  expect(toRuns("hello world", marksOf("bold 0-5, italic 3-8"), [{ start: 9, end: 20 }])).toStrictEqual([
    { text: "hel", types: ["bold"] },
    { text: "lo", types: ["bold", "italic"] },
    { text: " wo", types: ["italic"] },
    { text: "r", types: [] },
    { text: "ld", types: [], hidden: true },
  ]);
  expect(toRuns("a", marksOf("heading 0-1, highlight 0-1"))[0]?.types).toEqual(["highlight", "heading"]);
  expect(toRuns("", [])).toEqual([]);
});

test("the stored form is compact triples, and whatever else is stored is skipped", () => {
  expect(serializeMarks(marksOf("bold 0-5, italic 6-9"))).toBe('[[0,5,"bold"],[6,9,"italic"]]');
  expect(serializeMarks([])).toBeNull();
  // The first triple survives its extra value and is clamped to the three units of "abc"; the
  // unknown type, the string offset and the null are skipped one by one.
  expect(parseMarks('[[0,9,"bold",1],[0,1,"blink"],["0",1,"italic"],null]', "abc")).toEqual(
    marksOf("bold 0-3"),
  );
  for (const json of [null, "", "{}", "not json"]) expect(parseMarks(json, "abc")).toEqual([]);
});
