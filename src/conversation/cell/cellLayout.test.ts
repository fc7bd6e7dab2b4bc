/*
 * Checks, case by case, how a cell's mode and message settle its side, tail, colour and media
 * placement. Each row gives a name, the props and just the part of the layout that the case is
 * about. The props go through `cellLayout` as a hosted cell without marks or enlarged text, so a
 * change in the media comes from the message and the mode alone.
 */
import { expect, test } from "vitest";
import { sampleAsset, sampleMessage, sampleQuote } from "@/testing/sampleMessages";
import { type CellLayout, cellLayout } from "./cellLayout";
import type { MessageCellProps } from "./cellProps";

const message = sampleMessage("text");
/**
 * A continuation takes the tail away but keeps its room on the right; with `showContinuationQuote`
 * false the same message gets its tail back.
 */
const continued = sampleMessage("text", { continuation: sampleQuote("continuation", "before") });
/**
 * A visual asset, not a file. Alone with empty text it is "only"; an edit time, or a centred cell
 * with one attached reply, makes it "bleeding", since the time no longer fits over it.
 */
const photo = sampleAsset();

test.each<[string, MessageCellProps, Partial<CellLayout>]>([
  ["an own message", { message }, { align: "end", tail: "right", color: "bubblePrimary", avatarRow: false }],
  [
    "the guide's",
    { message: { ...message, isOwn: false, isGuide: true } },
    { align: "start", tail: "left", color: "bubbleSecondary", avatarRow: true },
  ],
  ["a reply lead", { message, lead: "reply" }, { align: "start", color: "bubblePreview", avatarRow: true }],
  ["a continue lead", { message, lead: "continue" }, { own: false, avatarRow: false }],
  ["a centred step", { message, centered: true }, { own: true, align: "center", tail: null, tailRoom: null }],
  [
    "a panel",
    { message, derivedPanel: true, showTail: false, centered: true },
    { own: false, align: "start", tail: "left", tailRoom: "left", color: "bubbleResource" },
  ],
  ["a continuation", { message: continued }, { tail: null, tailRoom: "right" }],
  [
    "one without its quote",
    { message: continued, showContinuationQuote: false },
    { tail: "right", continuation: null },
  ],
  ["two emoji", { message: sampleMessage("🌿🌿") }, { jumbo: 2, tail: null }],
  [
    "emoji that reply",
    { message: sampleMessage("🌿", { relation: sampleQuote("reply", "a") }) },
    { jumbo: null },
  ],
  ["a photo alone", { message: sampleMessage("", { assets: [photo] }) }, { media: "only" }],
  [
    "a photo alone whose time bears more than the hour",
    { message: sampleMessage("", { assets: [photo], editedAt: 1 }) },
    { media: "bleeding" },
  ],
  [
    "a photo alone with a reply button under it",
    { message: sampleMessage("", { assets: [photo] }), centered: true, attachedReplyCount: 1 },
    { media: "bleeding" },
  ],
  ["a photo with text", { message: { ...message, assets: [photo] } }, { media: "bleeding" }],
  ["a file", { message: sampleMessage("", { assets: [sampleAsset({ kind: "file" })] }) }, { media: "inset" }],
])("%s", (_, props, expected) => {
  // `toMatchObject` ignores the fields that a row does not name, so a new layout field breaks no
  // row, and is not checked until a row names it.
  expect(cellLayout(props, true)).toMatchObject(expected);
});
