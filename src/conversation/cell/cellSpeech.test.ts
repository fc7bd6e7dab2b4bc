/*
 * Checks the sentence that a screen reader gets for a cell, and the placing of marks in a quote
 * that begins with a media head. The label cases build a real layout from the same props first, so
 * they also cover what the layout leaves out. Strings and time format are fixed to English.
 */
import { expect, test } from "vitest";
import type { MessageViewModel } from "@/message/messageViewModel";
import { en } from "@/strings/tables/en";
import { marksOf } from "@/testing/marks";
import { sampleAsset, sampleMessage, sampleQuote } from "@/testing/sampleMessages";
import { cellLayout } from "./cellLayout";
import type { MessageCellProps } from "./cellProps";
import { cellLabel, quoteWithMedia } from "./cellSpeech";

const photos = { kind: "image", count: 2, name: "" } as const;

function spoken(
  message: MessageViewModel,
  props?: Partial<MessageCellProps>,
  { marked = false, now = message.createdAt } = {},
): string {
  const cell = { message, ...props };
  const marks = { favorite: marked, pin: marked };
  const pieces = { cell, layout: cellLayout(cell, true) };
  // Time formatting may put a narrow no-break space before "AM"; every white space is made plain
  // so that the expected texts can be typed.
  return cellLabel(pieces, marks, { strings: en, tag: "en-US" }, now).replace(/\s/g, " ");
}

test("an empty message of another day is read with its date", () => {
  // Months count from 0, so this is April 13 at 00:01. Less than a day has passed since 9:05 on
  // April 12, but the calendar day differs, and that brings in the date.
  const now = new Date(2025, 3, 13, 0, 1).getTime();
  expect(spoken(sampleMessage(""), {}, { now })).toBe("Empty message Apr 12, 9:05 AM");
});

test("the label holds all that the bubble shows, in order, and a reply also without its quote", () => {
  const message = sampleMessage("Text", {
    mergedInto: { mergeId: "a", mode: "collapse", destinationMessageId: "b" },
    merge: { mergeId: "c", mode: "collapse", sourceCount: 2 },
    relation: { ...sampleQuote("reply", " the\nlake "), targetMedia: photos },
    continuation: sampleQuote("continuation", null),
    assets: [sampleAsset({ kind: "file", displayName: "Map.pdf" })],
    editedAt: 1,
  });
  expect(spoken(message, { accessibilityPrefix: "Step 2. ", showQuote: false }, { marked: true })).toBe(
    "Step 2. Part of a combined message. Combined from 2 messages. Reply to: 2 photos · the lake. " +
      "Continued from: original message unavailable. File: Map.pdf. Text Favorite, Pinned, Edited, 9:05 AM",
  );
});

test.each([
  [["The\nstamp"], "Photo: The stamp"],
  [["The stamp", " ", "The ticket"], "3 photos. The stamp. The ticket"],
])("the captions %j are read with their photos", (captions, label) => {
  // The blank caption still counts towards "3 photos" but adds no empty sentence.
  const assets = captions.map((caption) => sampleAsset({ caption }));
  expect(spoken(sampleMessage("Text", { assets }))).toBe(`${label}. Text 9:05 AM`);
});

test("a quote's marks stay on their words behind a media head", () => {
  // The head "📸 2 photos · " is 14 UTF-16 units long, the emoji taking two, so the mark 4-8 moves
  // to 18-22.
  expect(quoteWithMedia({ text: "the lake", marks: marksOf("bold 4-8") }, photos, en)).toEqual({
    text: "📸 2 photos · the lake",
    marks: marksOf("bold 18-22"),
  });
});
