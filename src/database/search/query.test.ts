/*
 * Checks how typed text is divided into full-text words, marks and tags; each row lists them in
 * that order after the query.
 */
import { expect, test } from "vitest";
import { parseSearchQuery } from "./query";

// A tag is a prefix only while it is the last thing typed: in "#work #work" the first one is
// finished, and that outlasts the second.
test.each([
  ["#Work", '"Work"*', [], [{ mark: "#work", prefix: true }]],
  ["#work plan", '"work" "plan"*', [], [{ mark: "#work", prefix: false }]],
  ["#work #work", '"work" "work"*', [], [{ mark: "#work", prefix: false }]],
  ["@Zoë,", '"Zoë,"*', [], [{ mark: "@zoe", prefix: false }]],
  ["@my-example.com", '"@my-example.com"*', [], []],
  ["☕\uFE0F ☕", null, ["☕"], []],
  ["tea☕", '"tea☕"*', ["☕"], []],
  ["hello,", '"hello,"*', [], []],
  ["to be or not to be", '"to" "be" "or" "not" "be"*', [], []],
  ["\uD83D", null, ["\uFFFD"], []],
  ["?!", null, ["?", "!"], []],
  ['say"so OR', '"say""so" "OR"*', [], []],
])("%j", (query, fts, marks, tags) => {
  const parsed = parseSearchQuery(query);
  expect(parsed).toMatchObject({ marks, tags });
  // Each word comes as `("work"* OR …)`, with the typed form first. Cutting at " OR " also drops
  // the closing parenthesis, so this relies on a word having a second form.
  const asTyped = parsed?.fts?.split(" AND ").map((forms) => forms.slice(1).split(" OR ")[0]);
  expect(asTyped?.join(" ") ?? null).toBe(fts);
});

test.each(["", " \n\u3000", "\u200B"])("%j asks for nothing", (query) => {
  expect(parseSearchQuery(query)).toBeNull();
});
