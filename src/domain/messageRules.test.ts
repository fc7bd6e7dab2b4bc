/*
 * Covers small rules around messages: trimming, the length limit, cutting an excerpt, days left in
 * the trash, the summary of attachments, and the fields that errors carry. Each test calls plain
 * functions with fixed values, so none depends on another.
 */
import { expect, test } from "vitest";
import { type AssetKind, summarizeAssets } from "./assets";
import * as errors from "./errors";
import { DAY_MS } from "./limits";
import {
  assertMessageLength,
  normalizeConversationTitle,
  normalizeMessageText,
  textWithoutExcerpt,
} from "./messageRules";
import { trashDaysLeft } from "./trash";

test("blank texts and titles are null", () => {
  // `trim` takes off the no-break space and the byte order mark but not the zero width space, so a
  // text of that alone isn't blank.
  expect([" \t\n\u00A0\uFEFF", "\u200B", " a  b\n"].map(normalizeMessageText)).toEqual([
    null,
    "\u200B",
    "a  b",
  ]);
  expect([null, undefined, " ", " a "].map(normalizeConversationTitle)).toEqual([null, null, null, "a"]);
});

test("a message holds 10,000 units", () => {
  // Each emoji counts as two units, so 5,000 of them fill the limit exactly.
  const longest = "😀".repeat(5_000);
  expect(() => assertMessageLength(longest)).not.toThrow();
  expect(() => assertMessageLength(`${longest}a`)).toThrow(
    expect.objectContaining({
      length: 10_001,
      message: "message text is 10001 characters; the limit is 10000",
    }),
  );
});

test("every error can be rebuilt from its name and its own fields", () => {
  // Spreading copies own enumerable fields only, so `name` must be set on the instance. A field
  // that can't be cloned, such as a function, would throw here, as would an export that isn't a
  // constructor.
  for (const [name, Kind] of Object.entries(errors)) {
    expect(structuredClone({ ...Reflect.construct(Kind, ["a", "b"]) })).toMatchObject({ name });
  }
  expect({ ...new errors.SelectionInvalidError("empty") }).toEqual({
    name: "SelectionInvalidError",
    reason: "empty",
    id: null,
  });
});

test("a part of a day in the trash counts as a whole one", () => {
  expect([0, 1, 29 * DAY_MS, 30 * DAY_MS, 40 * DAY_MS].map((now) => trashDaysLeft(0, now))).toEqual([
    30, 30, 1, 0, 0,
  ]);
});

// The line feed in "a [b]\nc" makes the seam a line feed instead of a space, and the four in
// "a\n\n[b]\n\nc" shrink to one.
test.each([
  ["a [b] c", "a c"],
  ["a[b]c", "a c"],
  ["[a]\nb", "b"],
  ["a\n\n [b]", "a"],
  ["a\n\n[b]\n\nc", "a\nc"],
  ["a [b]\nc", "a\nc"],
  ["[a]", ""],
])("cutting %j leaves %j", (text, expected) => {
  expect(textWithoutExcerpt(text, text.indexOf("["), text.indexOf("]") + 1)).toBe(expected);
});

test("attachments are summed up by the first one and by how their kinds mix", () => {
  const summary = (...kinds: AssetKind[]) =>
    summarizeAssets(kinds.map((kind, index) => ({ kind, displayName: `${index}` })));
  expect(summary("image", "image")).toStrictEqual({ kind: "image", count: 2, name: "0" });
  expect([summary("image", "video")?.mixed, summary("image", "file")?.mixed, summary()]).toEqual([
    "visual",
    "any",
    null,
  ]);
});
