/*
 * Checks replaced characters, the fallback name and the byte limit: 66 characters of three bytes
 * make 198.
 */
import { expect, test } from "vitest";
import { titledFileName } from "./titledFileName";

test.each([
  ["Notes 12.05", "Notes 12.05.md"],
  ["a/b:c?", "a-b-c-.md"],
  ["  ", "document.md"],
  ["旅".repeat(120), `${"旅".repeat(66)}.md`],
])("names the file of %j", (title, fileName) => {
  expect(titledFileName(title, "md")).toBe(fileName);
});
