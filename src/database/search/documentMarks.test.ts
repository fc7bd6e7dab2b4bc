/*
 * Checks the marks that are drawn from a text: signs and emoji first, then whole tags, each listed
 * once.
 */
import { expect, test } from "vitest";
import { documentMarks } from "./documentMarks";

/**
 * Two more than the 128 marks that are kept, so the last two and those of "#tag" fall away.
 */
const arrows = Array.from({ length: 130 }, (_, index) => String.fromCodePoint(0x2900 + index));

test.each([
  ["Plan ☕ #Café @Home_B!", ["☕", "#", "@", "_", "!", "#cafe", "@home_b"]],
  ["a#b mail a@b.", ["#", "@", "."]],
  ["#tag #Tag #TAG", ["#", "#tag"]],
  ["##double", ["#", "#double"]],
  ["❤\uFE0F", ["❤"]],
  ["👍🏽 and 🇫🇷🇩🇪", ["👍🏽", "🇫🇷", "🇩🇪"]],
  ["1\uFE0F\u20E3", []],
  ["#\uFE0F\u20E3", ["#\u20E3"]],
  ["\u0301 \u200B", []],
  [null, []],
  [`${arrows.join("")} #tag`, arrows.slice(0, 128)],
])("the marks of %j", (text, marks) => {
  expect(documentMarks(text)).toEqual(marks);
});
