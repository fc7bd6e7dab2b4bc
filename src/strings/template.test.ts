import { expect, test } from "vitest";
import { fillTemplate, pluralLabel } from "./template";

test.each([
  ["{total} 中剩余 {free}", { free: "2 GB", total: "8 GB" }, "8 GB 中剩余 2 GB"],
  ["{n} messages", { n: 1200 }, "1200 messages"],
  ["Page {current} of {total}", { current: 0 }, "Page 0 of {total}"],
  ["{size} in {n}", { size: "$& {n}", n: 2 }, "$& {n} in 2"],
  ["{constructor}", {}, "{constructor}"],
])("fills %s", (template, values, filled) => {
  expect(fillTemplate(template, values)).toBe(filled);
});

test("only a count of exactly 1 takes the singular", () => {
  const labels = [0, 1, 21, 1200].map((count) => pluralLabel(count, "reply", "replies"));
  expect(labels).toEqual(["0 replies", "1 reply", "21 replies", "1200 replies"]);
});
