/*
 * Checks the path of typed syntax from the field to plain text with marks, and what Enter adds
 * along the way. The tables resolve whole texts, some against a stored text whose old markers must
 * stay literal. The Enter cases put in one line feed and compare both the new text and the caret.
 */
import { expect, test } from "vitest";
import { marksOf } from "@/testing/marks";
import { closeTypedTitle, continueTypedList } from "./typedEnter";
import { parseTypedSyntax, resolveInlineSyntax, resolveTypedSyntax } from "./typedSyntax";

// Marks are counted in the resolved text. In "# C# *rocks*" the second sign closes the title after
// "C", so the heading is 0-1 and the rest of the line is read for emphasis, giving bold 2-7.
test.each([
  ["# Title", "Title", "heading 0-5"],
  ["###Title", "Title", "heading3 0-5"],
  ["## Title ##", "Title", "heading2 0-5"],
  ["# C# *rocks*", "C rocks", "heading 0-1, bold 2-7"],
  ["# *Title*", "Title", "bold 0-5, heading 0-5"],
  ["> word", "word", "quote 0-4"],
  ["> ", "", ""],
  ["- one\n* _two_", "• one\n• two", "italic 8-11"],
  [" ``` \n# a\n\n*b*\n```\n~c~", "# a\n\n*b*\nc", "codeblock 0-3, codeblock 5-8, strike 9-10"],
  ["```\n- open", "- open", "codeblock 0-6"],
  ["“*a*” `b`.", "“a” b.", "bold 1-2, monospace 4-5"],
  ["*a _b_ c*", "a b c", "bold 0-5, italic 2-3"],
  ["*a _b* c_", "a _b c_", "bold 0-4"],
  ["**a**", "*a*", "bold 1-2"],
])("%j resolves to %j", (typed, text, marks) => {
  expect(resolveTypedSyntax(typed, [])).toEqual({ text, marks: marksOf(marks) });
});

test.each([
  "#  two",
  "#\ttab",
  "#### four",
  ">word",
  " - indented ",
  "```js",
  "a*b*",
  "*a*b",
  "*a\nb*",
  "*a *",
])("%j carries no syntax", (text) => {
  // The mark runs past the end on purpose: any rewriting would cut 99 down to the text's length,
  // so getting it back proves that the text took the untouched path, without trimming.
  expect(resolveTypedSyntax(text, marksOf("bold 0-99"))).toEqual({ text, marks: marksOf("bold 0-99") });
});

test("given marks follow the text, and markers are reported where they stand", () => {
  // Five units are typed before "b" and two of the three hidden ones stand before the first star,
  // so the underline moves from 4-9 to 2-5.
  expect(resolveTypedSyntax("# a *b* c", marksOf("underline 4-9")).marks).toEqual(
    marksOf("heading 0-5, bold 2-3, underline 2-5"),
  );
  // Unlike resolving, parsing removes nothing, so these offsets count in the typed text, stars
  // included.
  expect(parseTypedSyntax("- *a*")).toEqual({
    hidden: [
      { start: 2, end: 3 },
      { start: 4, end: 5 },
    ],
    marks: marksOf("bold 3-4"),
    bullets: [0],
  });
});

test("code that was sent once is never read as syntax again", () => {
  const sent = resolveTypedSyntax("```\n#include <a>\n- x\n> *y*\n```", []);
  expect(sent.text).toBe("#include <a>\n- x\n> *y*");
  // The fences are gone by now; only the codeblock marks keep "#", "-" and ">" from being read,
  // because they mask those characters.
  expect(resolveTypedSyntax(sent.text, sent.marks)).toEqual(sent);
  expect(resolveTypedSyntax("_a_ *b* ```", marksOf("monospace 0-3"))).toEqual({
    text: "_a_ b ```",
    marks: marksOf("monospace 0-3, bold 4-5"),
  });
  // Enter must respect the same masking: without the mark, "#if" would get a closing sign and "1.
  // x" a "2. " below it.
  expect(closeTypedTitle("#if", { text: "#if\n", caret: 4 }, marksOf("codeblock 0-3"))).toBeNull();
  expect(continueTypedList("1. x", { text: "1. x\n", caret: 5 }, marksOf("codeblock 0-4"))).toBeNull();
});

// Columns are the stored text, the changed one, and the result. One new marker is enough to make a
// pair count, as when a closing fence is added to "```\na"; a pair that was stored whole stays
// literal even if the words within it change.
test.each([
  ["_init_.py", "_init_.pyc", "_init_.pyc", ""],
  ["_init_.py", "see _init_.pyc", "see _init_.pyc", ""],
  ["a _init_.py b", "A _main_.py B", "A _main_.py B", ""],
  ["_a_", "_b_ _a_", "b _a_", "italic 0-1"],
  ["_a_", "_a_ _a_", "_a_ a", "italic 4-5"],
  ["_a_.py\n\nand *b* too", "and *b* too\n\n_a_.py", "and *b* too\n\n_a_.py", ""],
  ["a*b*", "a *b*", "a *b*", ""],
  ["an _open end", "an _open_ end", "an open end", "italic 3-7"],
  ["2 * 3 * 4 is it", "is *it* ", "is it", "bold 3-5"],
  ["#1 fan", "#1 *fan*\n# New", "#1 fan\nNew", "bold 3-6, heading 7-10"],
  ["> a\n- b", "x\n> a!\n- b\n- c", "x\n> a!\n- b\n• c", ""],
  ["```\na\n```", "```\nab\n```", "```\nab\n```", ""],
  ["```\na", "```\na\n```", "a", "codeblock 0-1"],
])("stored %j, changed to %j, resolves to %j", (stored, typed, text, marks) => {
  expect(resolveTypedSyntax(typed, [], stored)).toEqual({ text, marks: marksOf(marks) });
});

test("Enter closes no stored line that only looks like a heading", () => {
  // The sign was already in the stored text, so it opens no heading; in the next case it is new
  // and gets its closing sign.
  expect(closeTypedTitle("#1 fan!", { text: "#1 fan!\n", caret: 8 }, [], "#1 fan")).toBeNull();
  expect(closeTypedTitle("# fan", { text: "# fan\n", caret: 6 }, [], "fan")?.text).toBe("# fan#\n");
});

test("a title takes emphasis only, also across lines", () => {
  expect(resolveInlineSyntax("# *a\nb* ")).toEqual({ text: "# a\nb ", marks: marksOf("bold 2-5") });
});

// "|" stands for the caret.
test.each([
  [continueTypedList, "- a|", "- a\n- |"],
  [continueTypedList, "x\n  •\ta|b", "x\n  •\ta\n  • |b"],
  [continueTypedList, "09. a|", "09. a\n10. |"],
  [continueTypedList, "> a|", "> a\n> |"],
  [continueTypedList, "- a\n- |", "- a\n|"],
  [continueTypedList, "1. |a\n2. b", "1. \n2. |a\n2. b"],
  [continueTypedList, "- | \na", "| \na"],
  [continueTypedList, "- a|\n- b", "- a\n- |\n- b"],
  [continueTypedList, "- a\n- |\n- b", "- a\n|\n- b"],
  [continueTypedList, "- a\n|\n- b", null],
  [continueTypedList, "```\n- a|", null],
  [continueTypedList, "a|", null],
  [closeTypedTitle, "## a |", "## a## \n|"],
  [closeTypedTitle, "# a|\n\nb", "# a#\n|\n\nb"],
  [closeTypedTitle, "# a#|", null],
  [closeTypedTitle, "```\n# a|", null],
])("Enter (%#)", (onEnter, before, expected) => {
  const typed = { text: before.replace("|", "\n"), caret: before.indexOf("|") + 1 };
  const result = onEnter(before.replace("|", ""), typed);
  // A null result passes through the && and is compared with the null in the table.
  expect(result && `${result.text.slice(0, result.caret)}|${result.text.slice(result.caret)}`).toBe(expected);
});

test("a change that is more than one line feed continues nothing", () => {
  // Enter is recognised only if the old text plus one line feed before the caret gives exactly the
  // new text; an extra or a swapped letter breaks that.
  expect(continueTypedList("- a", { text: "- ab\n", caret: 5 })).toBeNull();
  expect(continueTypedList("- a", { text: "- b\n", caret: 4 })).toBeNull();
});
