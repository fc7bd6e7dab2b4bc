/*
 * Checks deep equality of plain data, and the reuse of unchanged list items by id.
 */
import { expect, test } from "vitest";
import { plainEqual, reuseEqualById } from "./plainEqual";

test.each([
  [{ a: [1, { b: Number.NaN }] }, { a: [1, { b: Number.NaN }] }, true],
  [["x"], { 0: "x" }, false],
  [{ a: 1 }, { a: 1, b: 2 }, false],
  [{ a: null }, { a: {} }, false],
  [() => {}, () => {}, false],
])("%j equals %j: %s", (a, b, expected) => {
  expect(plainEqual(a, b)).toBe(expected);
});

test("unchanged items keep their identity", () => {
  const item = (id: string, count: number) => ({ id, nested: { count } });
  const previous = [item("a", 1), item("b", 1)];
  // The order is swapped as well, so that matching by position instead of by id would fail.
  const next = [item("b", 2), item("a", 1)];
  const [changed, same] = reuseEqualById(previous, next);
  expect(changed).toBe(next[0]);
  expect(same).toBe(previous[0]);
});
