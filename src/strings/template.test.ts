/*
 * Pins down how templates are filled and how sentences end and join, mostly by pairs of input and
 * expected text, in Latin, Cyrillic, Chinese and Japanese script.
 */
import { expect, test } from "vitest";
import { fillTemplate, joinSentences, withOneFullStop } from "./template";

// The value "$& {n}" must come out untouched: neither read as a replacement pattern nor filled a
// second time. A 0 counts as a value.
test.each([
  ["{total} 中剩余 {free}", { free: "2 GB", total: "8 GB" }, "8 GB 中剩余 2 GB"],
  ["{n} messages", { n: 1200 }, "1200 messages"],
  ["Page {current} of {total}", { current: 0 }, "Page 0 of {total}"],
  ["{size} in {n}", { size: "$& {n}", n: 2 }, "$& {n} in 2"],
  ["{constructor}", {}, "{constructor}"],
])("fills %s", (template, values, filled) => {
  expect(fillTemplate(template, values)).toBe(filled);
});

test.each([
  ["17 декабря 2026 г..", "17 декабря 2026 г."],
  ["2026年12月17日.", "2026年12月17日。"],
  ["March 4, 2026.", "March 4, 2026."],
  ["保存しました。.", "保存しました。"],
])("%s has one full stop", (sentence, expected) => {
  expect(withOneFullStop(sentence)).toBe(expected);
});

test("sentences are set apart as their language does it", () => {
  expect(joinSentences("Saved.", false, "Check it.")).toBe("Saved. Check it.");
  expect(joinSentences("保存しました。", "確認してください。")).toBe("保存しました。確認してください。");
});
