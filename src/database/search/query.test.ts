import { expect, test } from "vitest";
import { parseSearchQuery } from "./query";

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
  expect(parseSearchQuery(query)).toMatchObject({
    fts: fts && expect.stringContaining(`(${fts})`),
    marks,
    tags,
  });
});

test.each(["", " \n\u3000", "\u200B"])("%j asks for nothing", (query) => {
  expect(parseSearchQuery(query)).toBeNull();
});
