/*
 * Feeds each command into the next call: blank text ends a running search with one empty query,
 * and after that gives null, since the previous query is already empty.
 */
import { expect, test } from "vitest";
import { nextFindRequest } from "./findRequest";

test("a search begins, steps with its query, and is ended once", () => {
  const first = nextFindRequest(null, "first", " word ");
  const next = nextFindRequest(first, "next");
  const ending = nextFindRequest(next, "next", "");
  expect([first, next, ending, nextFindRequest(ending, "first", " ")]).toEqual([
    { query: "word", direction: "first", seq: 1 },
    { query: "word", direction: "next", seq: 2 },
    { query: "", direction: "first", seq: 3 },
    null,
  ]);
});
