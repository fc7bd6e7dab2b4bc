import { expect, it } from "vitest";
import { MAX_MESSAGE_LENGTH, type TextMarkType } from "@/domain";
import { marksOf } from "@/testing/marks";
import { applyChange, cutToLimit, dividerText, replaceRange } from "./textChange";

it.each([
  { name: "a paste at the end", room: 5, at: -1, removed: 0, inserted: "0123456789", kept: "01234" },
  { name: "a paste over a selection", room: 1, at: 2, removed: 2, inserted: "01234", kept: "012" },
  { name: "a letter like its neighbours", room: 0, at: 2, removed: 0, inserted: "x", kept: "" },
  { name: "an emoji", room: 3, at: 2, removed: 0, inserted: "😀😀", kept: "😀" },
  { name: "a letter in a text already too long", room: -5, at: 2, removed: 0, inserted: "a", kept: "" },
  { name: "no deletion in a text too long", room: -5, at: 2, removed: 1, inserted: "", kept: null },
  { name: "nothing that fits", room: 1, at: 2, removed: 0, inserted: "a", kept: null },
])("the length limit cuts $name", ({ room, at, removed, inserted, kept }) => {
  const text = "x".repeat(MAX_MESSAGE_LENGTH - room);
  const start = at === -1 ? text.length : at;
  const range = { start, end: start + removed };
  const expected = kept === null ? null : replaceRange(text, range, kept);
  expect(cutToLimit(text, replaceRange(text, range, inserted))).toEqual(expected);
});

it.each([
  ["dotted", "", "...\n"],
  ["dotted", "abc", "\n...\n"],
  ["solid", "abc\n", "__\n"],
] as const)("a %s divider after %j is %j", (kind, before, text) => {
  expect(dividerText(kind, before)).toBe(text);
});

// "[" and "]" enclose what is replaced.
it.each<[string, string, string, string, TextMarkType[]?]>([
  ["[m]onday", "bold 0-6", "M", "bold 0-6"],
  ["so [monday]", "bold 3-9", "Mondays", "bold 3-10"],
  ["ab[ cd]", "bold 0-2", "x", "bold 0-2"],
  ["[ab cd]", "bold 0-2", "x", ""],
  ["a[b cd]", "bold 0-2", "x", "bold 0-2"],
  ["[ab ]cd", "bold 0-2", "x", "bold 0-1"],
  ["[😀]a", "bold 0-3", "😁", "bold 0-3"],
  ["ab[]", "bold 0-2", "c", "bold 0-2", []],
  ["[s]hopping", "heading 0-8", "S", "heading 0-8"],
  ["[]Title", "heading 0-5", "My ", "heading 0-8"],
  ["Ti[]tle", "heading 0-5", "x", "heading 0-6, bold 2-3", ["bold"]],
  ["a\n[]b\nc", "quote 2-3", "x", "quote 2-4"],
  ["[]Title", "heading 0-5", "a\nb", "heading 2-8"],
  ["[]Title", "heading 0-5", "\n", "heading 1-6"],
  ["Title[]", "heading 0-5", "\nx", "heading 0-5"],
  ["Title\n[]", "heading 0-5", "x", "heading 0-5"],
  ["Title\n[]b", "heading 0-5, quote 6-7", "x", "heading 0-5, quote 6-8"],
  ["[a\nTi]tle", "codeblock 0-1, heading 2-7", "b", "heading 0-4"],
  ["Ti[tle\na]b", "heading 0-5", "x", "heading 0-3"],
  ["Title []rest", "heading 0-5", "x", "heading 0-5"],
])("%j with %s, and %j put in, has %s", (shown, marks, inserted, expected, chosen) => {
  const range = { start: shown.indexOf("["), end: shown.indexOf("]") - 1 };
  const text = shown.replace(/[[\]]/g, "");
  const change = replaceRange(text, range, inserted);
  expect(applyChange({ text, marks: marksOf(marks) }, change, chosen ? new Set(chosen) : null)).toEqual({
    text: change.text,
    marks: marksOf(expected),
  });
});
