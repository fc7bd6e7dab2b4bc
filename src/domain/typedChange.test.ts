/*
 * Checks how marks follow a single replacement in a text. A row's bracketed text is unpacked into
 * the plain text, the edit and the caret, which go through applyChange. The expected marks are
 * counted in the changed text, not the old one.
 */
import { expect, it } from "vitest";
import { marksOf } from "@/testing/marks";
import type { TextMarkType } from "./markTypes";
import { applyChange } from "./typedChange";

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
  ["Ti[]tle", "heading 0-5", "a\nb", "heading 0-3, heading 4-8"],
  ["Title[]", "heading 0-5", "\nx", "heading 0-5"],
  ["Title\n[]", "heading 0-5", "x", "heading 0-5"],
  ["Title\n[]b", "heading 0-5, quote 6-7", "x", "heading 0-5, quote 6-8"],
  ["[a\nTi]tle", "codeblock 0-1, heading 2-7", "b", "heading 0-4"],
  ["Ti[tle\na]b", "heading 0-5", "x", "heading 0-3"],
  ["Title []rest", "heading 0-5", "x", "heading 0-5"],
])("%j with %s, and %j put in, has %s", (shown, marks, inserted, expected, chosen) => {
  // The closing bracket's index is one too high once the opening one is gone: in "so [monday]"
  // they stand at 3 and 10, which gives 3-9 in "so monday".
  const range = { start: shown.indexOf("["), end: shown.indexOf("]") - 1 };
  const text = shown.replace(/[[\]]/g, "");
  const changed = text.slice(0, range.start) + inserted + text.slice(range.end);
  const typed = { text: changed, caret: range.start + inserted.length };
  // A missing fifth column leaves the choice undefined, so marks are inherited. An empty list is
  // still a choice: "c" after bold "ab" stays plain.
  expect(applyChange({ text, marks: marksOf(marks) }, typed, chosen && new Set(chosen))).toEqual({
    text: changed,
    marks: marksOf(expected),
  });
});
