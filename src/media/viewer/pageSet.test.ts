/*
 * Checks which pages remain, and which one is on screen, after opening, widening, replacing
 * attachments and deleting a message. The fixtures attach the same photo to two messages, so the
 * tests can tell whether the page on screen keeps its own message when duplicates are dropped.
 * Expected pages are written as ids in order, with the shown one in brackets.
 */
import { expect, test } from "vitest";
import type { Asset } from "@/repositories/client";
import { testAsset } from "@/testing/viewer";
import {
  assetOnScreen,
  openPages,
  type PageSet,
  widenPages,
  withoutMessage,
  withReplacements,
} from "./pageSet";

const [a, b, c, file] = [testAsset("a"), testAsset("b", "video"), testAsset("c"), testAsset("f", "file")];
/**
 * Makes copies that share an id but differ in `messageId` and `position`, as one file in several
 * messages does.
 */
const attached = (messageId: string, ...assets: Asset[]): Asset[] =>
  assets.map((asset, position) => ({ ...asset, messageId, position }));
const [newest, middle, oldest] = [
  attached("newest", a),
  attached("middle", b, file, a),
  attached("oldest", c),
];
const media = [...newest, ...middle, ...oldest];

/**
 * Gives undefined for null pages.
 */
const describePages = (pages: PageSet | null) =>
  pages?.assets.map(({ id }, index) => (index === pages.index ? `[${id}]` : id)).join(" ");

test.for([
  ["a photo of two messages", middle, "a", "b [a] c", "middle"],
  ["a video that was in the tray when it was opened", [b], "b", "[b] a c", "middle"],
  ["one that no message has", [testAsset("x")], "x", "[x]", undefined],
] as const)("widening keeps %s on screen, and its message", ([, opened, shown, pages, messageId]) => {
  // In the first case the pages come from a, b, file, a, c: the file is left out, and the newest
  // message's a gives way to the one on screen. Finding no match leaves the pages as they were,
  // without a strip.
  const wide = widenPages(openPages(opened, shown), media);
  expect([describePages(wide), wide.strip]).toEqual([pages, pages !== "[x]"]);
  expect(assetOnScreen(wide).messageId).toBe(messageId);
});

test("a single photo or video stays among the files of its message, and gets its own message", () => {
  const beside = openPages(middle.slice(0, 2), "b");
  // Only b is a photo or video here, so widening keeps the file beside it.
  expect(widenPages(beside, middle.slice(0, 2))).toEqual(beside);
  expect(widenPages(openPages([a], "a"), newest)).toEqual(openPages(newest, "a"));
});

test.for([
  ["b", "middle", "a [c]"],
  ["c", "oldest", "a [b]"],
  ["c", "newest", "b [c]"],
] as const)("on %s, deleting the %s message", ([shown, deleted, left]) => {
  // The pages are a, b, c. Deleting the shown b leaves index 1, now c; deleting the shown c lowers
  // index 2 to 1.
  const pages = openPages([...newest, ...middle.slice(0, 1), ...oldest], shown);
  expect(describePages(withoutMessage(pages, deleted))).toBe(left);
});

test.for([
  ["middle", "edited", "middle", [b, a], "b [a]"],
  ["newest", "a", "middle", [b, a], "[a] b"],
  ["newest", "b", "middle", [b, a], "a [b]"],
  ["newest", "a", "newest", [c, b], "[c] b edited"],
] as const)(
  "in the %s message on %s, the %s one has another photo",
  ([opened, shown, changed, now, left]) => {
    const messages = {
      newest: attached("newest", a, b),
      middle: attached("middle", b, testAsset("edited")),
    };
    const all = [...messages.newest, ...messages.middle];
    // Opened from the middle message these are a, b, edited. When edited becomes a, the newest
    // message's a is dropped, leaving b and a.
    const pages = widenPages(openPages(messages[opened], shown), all);
    const replaced = withReplacements(pages, attached(changed, ...now));
    expect(describePages(replaced)).toBe(left);
    expect(assetOnScreen(replaced).messageId).toBe(opened);
  },
);

test("deleting the message of every page leaves none", () => {
  expect(withoutMessage(openPages(oldest, "c"), "oldest")).toBeNull();
});
