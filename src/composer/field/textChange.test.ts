/*
 * Checks that a change past the length limit loses only inserted characters, and that a divider
 * begins on its own line. Expected cuts are built with `replaceRange`, so the caret is compared
 * too.
 */
import { expect, it } from "vitest";
import { MAX_MESSAGE_LENGTH } from "@/domain";
import { cutToLimit, dividerText, replaceRange } from "./textChange";

// Two emoji are four code units. With room for three, cutting one unit would split the second
// emoji, so it goes whole.
it.each([
  { name: "a paste at the end", room: 5, at: -1, removed: 0, inserted: "0123456789", kept: "01234" },
  { name: "a paste over a selection", room: 1, at: 2, removed: 2, inserted: "01234", kept: "012" },
  { name: "a letter like its neighbours", room: 0, at: 2, removed: 0, inserted: "x", kept: "" },
  { name: "an emoji", room: 3, at: 2, removed: 0, inserted: "😀😀", kept: "😀" },
  { name: "a letter in a text already too long", room: -5, at: 2, removed: 0, inserted: "a", kept: "" },
  { name: "no deletion in a text too long", room: -5, at: 2, removed: 1, inserted: "", kept: null },
  { name: "nothing that fits", room: 1, at: 2, removed: 0, inserted: "a", kept: null },
])("the length limit cuts $name", ({ room, at, removed, inserted, kept }) => {
  // A negative room makes the starting text longer than the limit.
  const text = "x".repeat(MAX_MESSAGE_LENGTH - room);
  const start = at === -1 ? text.length : at;
  const range = { start, end: start + removed };
  const expected = kept === null ? null : replaceRange(text, range, kept);
  expect(cutToLimit(text, replaceRange(text, range, inserted))).toEqual(expected);
});

it.each([
  ["dotted", "", "...\n"],
  ["dotted", "abc", "\n...\n"],
  ["solid", "abc\n", "__\n"],
] as const)("a %s divider after %j is %j", (kind, before, text) => {
  expect(dividerText(kind, before)).toBe(text);
});
