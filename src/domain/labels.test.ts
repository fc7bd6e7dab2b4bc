/*
 * Checks what the app accepts as a label: colours and the text colour set on them, tag names, the
 * mention being typed, and the heading that names a text. Lists of inputs go through a function
 * and are compared as whole lists, so a mapped result belongs to the input at its position.
 */
import { expect, test } from "vitest";
import { marksOf } from "@/testing/marks";
import { isLabelColor, normalizeCustomColor, readableOnColor } from "./colors";
import { headingLabel, mentionQuery, tagName } from "./labels";

test("colours are palette names or six lower-case digits", () => {
  expect([" #ABC ", "12ab3F", "##abc", "abcd", "ink"].map(normalizeCustomColor)).toEqual([
    "#aabbcc",
    "#12ab3f",
    null,
    null,
    null,
  ]);
  // Stricter than the normaliser above: a stored colour has to be normalised already, so "#abc" is
  // refused here.
  expect(["bubble", "#12ab3f", "blue", "#AABBCC", "#abc", null].filter(isLabelColor)).toEqual([
    "bubble",
    "#12ab3f",
  ]);
});

test("text on a colour turns black where the colour is light", () => {
  expect(["#ffff99", "#767676", "#757575", "#000080"].map(readableOnColor)).toEqual([
    "#000000",
    "#000000",
    "#ffffff",
    "#ffffff",
  ]);
});

test("a tag name is at most ten code points", () => {
  expect(["  ", " work ", "a".repeat(11), "😀".repeat(10)].map(tagName)).toEqual([
    null,
    "work",
    null,
    "😀".repeat(10),
  ]);
});

test("a mention is being typed only in the last word", () => {
  expect(["hi @", "@an", "a\n@an", "@an ", "a@b", "@a@b", "a"].map(mentionQuery)).toEqual([
    "",
    "an",
    "an",
    null,
    null,
    null,
    null,
  ]);
});

test("the first heading labels a text", () => {
  // In the second case the heading covers only the blank at 1-2, which trims to nothing and gives
  // null.
  const labels = ["bold 0-1", "heading2 1-2", "bold 0-1, heading3 1-3, heading 4-5"].map((marks) =>
    headingLabel("a b c", marksOf(marks)),
  );
  expect(labels).toEqual([null, null, "b"]);
});
