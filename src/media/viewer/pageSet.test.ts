import { expect, test } from "vitest";
import type { Asset } from "@/repositories/client";
import { testAsset } from "@/testing/viewer";
import { messageOfAsset } from "./host";
import {
  assetOnScreen,
  openPages,
  type PageSet,
  widenPages,
  withoutMessage,
  withReplacements,
} from "./pageSet";

const [a, b, c, file] = [testAsset("a"), testAsset("b", "video"), testAsset("c"), testAsset("f", "file")];
const owners = new Map(Object.entries({ a: "newest", b: "middle", f: "middle", c: "oldest" }));
const media = { assets: [a, b, file, a, c], owners };

const describePages = (pages: PageSet | null) =>
  pages?.assets.map(({ id }, index) => (index === pages.index ? `[${id}]` : id)).join(" ");

test("widening keeps the page on screen, and the message that each page was opened with", () => {
  const turned = { ...openPages([b, a], "b", "middle"), index: 1 };
  const wide = widenPages(turned, media);
  expect([describePages(wide), wide.strip]).toEqual(["[a] b c", true]);
  expect(messageOfAsset(wide.owner, assetOnScreen(wide).id)).toBe("middle");
});

test("nothing widens under a file, or to a single page", () => {
  const onFile = openPages([b, file], "f", "middle");
  expect(widenPages(onFile, media)).toBe(onFile);
  const alone = openPages([a], "a", "newest");
  expect(widenPages(alone, { assets: [a, file], owners })).toBe(alone);
});

test.for([
  ["b", "middle", "a [c]"],
  ["c", "oldest", "a [b]"],
  ["c", "newest", "b [c]"],
] as const)("on %s, deleting the %s message", ([shown, deleted, left]) => {
  expect(describePages(withoutMessage(openPages([a, b, c], shown, owners), deleted))).toBe(left);
});

test.for([
  ["middle", "edited", "middle", [b, a], "b [a]"],
  ["newest", "a", "middle", [b, a], "[a] b"],
  ["newest", "b", "middle", [b, a], "a [b]"],
  ["newest", "a", "newest", [c, b], "[c] b edited"],
] as const)(
  "in the %s message on %s, the %s one has another photo",
  ([opened, shown, changed, now, left]) => {
    const attached = (...assets: Asset[]) => assets.map((asset, position) => ({ ...asset, position }));
    const messages = { newest: attached(a, b), middle: attached(b, testAsset("edited")) };
    const all = {
      assets: [...messages.newest, ...messages.middle],
      owners: new Map(Object.entries({ a: "newest", b: "newest", edited: "middle" })),
    };
    const pages = widenPages(openPages(messages[opened], shown, opened), all);
    const replaced = withReplacements(pages, changed, attached(...now));
    expect(describePages(replaced)).toBe(left);
    expect(messageOfAsset(replaced.owner, assetOnScreen(replaced).id)).toBe(opened);
  },
);

test("deleting the message of every page leaves none", () => {
  expect(withoutMessage(openPages([a, b], "a", "m"), "m")).toBeNull();
});
