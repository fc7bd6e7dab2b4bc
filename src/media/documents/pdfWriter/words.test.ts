/*
 * Takes text through words, lines and visual order, with a stub for the fonts and each UTF-16 unit
 * one wide.
 */
import { expect, test } from "vitest";
import type { Face } from "./fontBook";
import { fillLines } from "./lines";
import { pdfTextRun } from "./pdfTextRun";
import { inVisualOrder, wordsOf } from "./words";

const face = {} as Face;

test.each([
  ["one two-three", 8, [["one two-"], ["three"]]],
  ["  indented", 20, [["  indented"]]],
  ["日本語。です", 3, [["日本"], ["語。で"], ["す"]]],
  ["สวัสดีครับ", 7, [["สวัสดี"], ["ครับ"]]],
  ["אב (go 12) גד", 20, [["גד", " ", "(", "go 12", ")", " ", "אב"]]],
])("%j in lines of %i", async (text, room, expected) => {
  // One shared `face` lets neighbours join into a piece. "one two-" is 8 wide and just fills its
  // line.
  const { words } = await wordsOf([pdfTextRun(text)], async (all) => all.map((text) => ({ text, face })));
  const lines = fillLines(words, room, (piece) => piece.text.length);
  expect(lines.map((line) => inVisualOrder(line).map((piece) => piece.text))).toEqual(expected);
});
