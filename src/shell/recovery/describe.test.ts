/*
 * Checks how errorDetail shortens what was thrown.
 */
import { expect, it } from "vitest";
import { errorDetail } from "./describe";

// "string: " takes 8 units, so 231 letters and the ellipsis make exactly 240.
it.each([
  [null, null],
  [new TypeError("two\n  lines "), "TypeError: two lines"],
  ["boom", "string: boom"],
  ["x".repeat(300), `string: ${"x".repeat(231)}…`],
  [`${"x".repeat(230)}🙂 and more`, `string: ${"x".repeat(230)}…`],
])("gives the detail of a thrown value in one short line (%#)", (value, detail) => {
  expect(errorDetail(value)).toBe(detail);
});
