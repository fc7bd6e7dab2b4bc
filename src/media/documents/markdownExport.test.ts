/*
 * Pins the Markdown written for a text with marks, and the file names made from titles. Rows of
 * the first table hold the expected Markdown, the text, and marks whose offsets count within the
 * whole text, line feeds included.
 */
import { expect, test } from "vitest";
import type { TextMarkType } from "@/domain";
import { marksToMarkdown, titledFileName } from "./markdownExport";

const mark = (type: TextMarkType, start: number, end: number) => ({ type, start, end });

// In the first row the mark covers "word " with its space; the range shrinks to four units, so the
// closing marker stands before the space. Underline has no marker and leaves its text bare.
test.each([
  ["**word** next", "word next", [mark("bold", 0, 5)]],
  ["***word***", "word", [mark("italic", 0, 4), mark("bold", 0, 4)]],
  ["==`word`==", "word", [mark("monospace", 0, 4), mark("highlight", 0, 4)]],
  ["~~**a** b *c*~~", "a b c", [mark("strike", 0, 5), mark("bold", 0, 1), mark("italic", 4, 5)]],
  ["**a ~~b** c~~", "a b c", [mark("bold", 0, 3), mark("strike", 2, 5)]],
  ["## a **b**", "a b", [mark("heading2", 0, 3), mark("bold", 2, 3)]],
  ["    a b\n> c", "a b\nc", [mark("codeblock", 0, 3), mark("bold", 2, 3), mark("quote", 4, 5)]],
  ["a b", "a b", [mark("underline", 0, 1), mark("bold", 1, 2)]],
  ["a **b**\n\n**c** d", "a b\n\nc d", [mark("bold", 2, 6)]],
])("writes %j", (markdown, text, marks) => {
  expect(marksToMarkdown(text, marks)).toBe(markdown);
});

// "旅" takes three bytes in UTF-8: 66 of them make 198, and one more would make 201, over the limit
// of 200. A title of spaces trims to nothing and falls back to "document".
test.each([
  ["Notes 12.05", "Notes 12.05.md"],
  ["a/b:c?", "a-b-c-.md"],
  ["  ", "document.md"],
  ["旅".repeat(120), `${"旅".repeat(66)}.md`],
])("names the file of %j", (title, fileName) => {
  expect(titledFileName(title, "md")).toBe(fileName);
});
