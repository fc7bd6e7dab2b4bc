/*
 * Checks that a count of one takes the singular text where the language has one, and that other
 * cases fill in the template.
 */
import { expect, test } from "vitest";
import { countedText } from "./counted";
import { en } from "./tables/en";
import { ru } from "./tables/ru";

test.each([
  ["trashMessages", 1, "en", "1 message"],
  ["trashMessages", 0, "en", "0 messages"],
  ["trashMessages", 1, "ru-RU", "1 сообщение"],
  ["excerptSelectedCount", 2, "de-DE", "2 characters selected"],
  ["excerptSelectedCount", 1, "ru", "Выделено символов: 1"],
] as const)("%s for %i in %s reads %j", (key, count, tag, text) => {
  // The tag picks the singular, the table the template, so both must match.
  expect(countedText(key, count, { tag, strings: tag.startsWith("ru") ? ru : en })).toBe(text);
});
