/*
 * Checks which order changes make rows glide, and by how much. With an empty height map each row
 * counts as 84 high, so "c" going from third to first starts 168 below.
 */
import { expect, test } from "vitest";
import { listChange, NO_CHANGE, reorderShifts } from "./listChange";

test.each([
  ["abc", "cab", { c: 168, a: -84, b: -84 }, ""],
  ["a", "xyza", { a: -252 }, "xyz"],
  ["abc", "ac", { c: 84 }, ""],
])("%s to %s glides", (previous, next, shifts, entering) => {
  const change = listChange([...previous], [...next], new Map());
  expect(Object.fromEntries(change.shifts)).toEqual(shifts);
  expect([...change.entering].join("")).toBe(entering);
});

// "abc" to "xyc" is two added plus two removed, over the limit of 3. `toBe` demands the shared
// record itself.
test.each([
  ["", "a"],
  ["a", ""],
  ["a", "wxyza"],
  ["abc", "xyc"],
  ["ab", "a"],
])("'%s' to '%s' doesn't move", (previous, next) => {
  expect(listChange([...previous], [...next], new Map())).toBe(NO_CHANGE);
});

test("reported heights count, and a shift under 1 is left out", () => {
  const heights = new Map(Object.entries({ a: 0.5, b: 60 }));
  expect([...reorderShifts(["a", "b"], ["b", "a"], heights)]).toEqual([["a", -60]]);
});
