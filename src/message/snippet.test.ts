/*
 * Checks how a snippet is cut at its match markers, with unpaired and empty ones among the cases,
 * and how it reads without them.
 */
import { expect, test } from "vitest";
import { SEARCH_MATCH_END, SEARCH_MATCH_START } from "@/domain";
import { parseSnippet, plainSnippet } from "./snippet";

/**
 * Brackets are swapped for the real markers, so a case can't hold a bracket as plain text.
 */
const marked = (text: string) => text.replaceAll("[", SEARCH_MATCH_START).replaceAll("]", SEARCH_MATCH_END);

test.each([
  ["x[ab]y", ["x", "*ab", "y"]],
  ["[a][b]", ["*a", "*b"]],
  ["x[]y", ["x", "y"]],
  ["x[ab", ["xab"]],
  ["[a] b]", ["*a", " b"]],
  ["", []],
])("the segments of %j", (snippet, segments) => {
  expect(parseSnippet(marked(snippet)).map(({ text, match }) => (match ? `*${text}` : text))).toEqual(
    segments,
  );
});

test("a plain snippet has no markers and stands on one line", () => {
  expect(plainSnippet(marked(" the\n\n[night]  train "))).toBe("the night train");
});
