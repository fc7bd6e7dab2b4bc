/*
 * Checks that filterDestinations matches titles without regard to accents, capitals or outer
 * space, and keeps the rows' order.
 */
import { expect, test } from "vitest";
import type { ConversationRowVM } from "@/repositories/client";
import { filterDestinations } from "./destinations";

const ROWS = ["Café", " ", "cafeteria"].map((title) => ({ title }) as ConversationRowVM);

test.each([
  ["  CAFE ", ["Café", "cafeteria"]],
  ["teriá", ["cafeteria"]],
  ["untit", [" "]],
  [" ", ["Café", " ", "cafeteria"]],
])("the query %j", (query, titles) => {
  // The blank row comes back with its own title; "Untitled" only takes part in the matching.
  expect(filterDestinations(ROWS, query, "Untitled").map(({ title }) => title)).toEqual(titles);
});
