/*
 * Runs the same clusters through the built-in segmenter, where there is one, and the fallback,
 * then checks the initials and emoji counts built on such characters.
 */
import { expect, test } from "vitest";
import { emojiOnlyCount, jumboEmojiCount } from "./emoji";
import { conversationInitials, firstGrapheme, splitGraphemes, splitGraphemesFallback } from "./graphemes";

const FAMILY = "👩\u200D👩\u200D👧";
const SCOTLAND = "🏴\u{E0067}\u{E0062}\u{E0073}\u{E0063}\u{E0074}\u{E007F}";

test.each([splitGraphemes, splitGraphemesFallback])(
  "%o keeps together what reads as one character",
  (split) => {
    // Neighbours matter, as the clusters are joined before splitting: "🇩" follows a complete flag
    // and must stand alone, and the joiner after "a" must not pull in "😀".
    const clusters = [
      "🇧🇷",
      "🇩",
      FAMILY,
      "👍🏽",
      SCOTLAND,
      "e\u0301\u0302",
      "\r\n",
      "\u1112\u1161\u11AB",
      "a\u200D",
      "😀",
    ];
    expect(split(clusters.join(""))).toEqual(clusters);
    expect(split("")).toEqual([]);
  },
);

test("the first cluster is cut at 64 units", () => {
  expect(firstGrapheme(`a${"\u0301".repeat(100)}`)).toHaveLength(64);
});

test.each([
  [null, "O"],
  [" ", "O"],
  [`${FAMILY} home`, FAMILY],
  ["garden notes today", "GN"],
  ["a - b", "AB"],
  ["élan", "É"],
  ["*bold* _2nd_", "B2"],
])("the initials of %j are %j", (title, initials) => {
  // Marks are resolved first, so "*bold* _2nd_" gives "B2"; the lone dash in "a - b" is passed
  // over.
  expect(conversationInitials(title)).toBe(initials);
});

test.each([
  [` 😀👍🏽${FAMILY}\n`, 3],
  [`🇧🇷${SCOTLAND}`, 2],
  ["1\uFE0F\u20E3#\u20E3❤\uFE0F©", 4],
  ["😀 😀", null],
  ["🇧🇷🇩", null],
  ["1", null],
  ["😀a", null],
  ["😀\u200D", null],
  [" ", null],
])("%j is %j emoji and nothing else", (text, count) => {
  expect(emojiOnlyCount(text)).toBe(count);
  // Four emoji are still counted, but are too many to be drawn large.
  expect(jumboEmojiCount(text)).toBe(count === 4 ? null : count);
});
