/*
 * Checks the grid's shape: five rows of eleven hues and one of six greys, 61 in all.
 */
import { expect, test } from "vitest";
import { isCustomColor } from "@/domain";
import { pickerGrid } from "./pickerColors";

test("the grid holds 61 different colours that can be stored", () => {
  const grid = pickerGrid();
  expect(grid.map((row) => row.length)).toEqual([11, 11, 11, 11, 11, 6]);
  // A duplicate or a refused colour would lower the size.
  expect(new Set(grid.flat().filter(isCustomColor)).size).toBe(61);
  expect([grid[0]?.[0], grid[2]?.[0], grid[4]?.[10]]).toEqual(["#f5adad", "#e52e2e", "#760f54"]);
});
