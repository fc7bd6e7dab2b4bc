/*
 * Checks the wording of a row: timestamps by calendar day and language, and the label for a screen
 * reader. The date strings name no zone and so are read as local time, which keeps the day
 * boundaries in place wherever the tests run.
 */
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import type { ConversationRowVM } from "@/repositories/client";
import { loadOtherLanguages, stringsForLanguageTag } from "@/strings/language";
import { conversationRow } from "@/testing/conversationRows";
import { formatConversationTimestamp } from "./conversationTimestamp";
import { rowTexts } from "./rowTexts";

// The lookup of strings is synchronous, so the other languages must be there before a case asks
// for them.
beforeAll(loadOtherLanguages);
afterEach(() => vi.unstubAllEnvs());

// Midnights count, not hours: two minutes across midnight are "Yesterday". March 6 is six days
// back and gets a weekday, March 5 is seven back and gets a date. The last case lies ahead, at -18
// days, which is below seven and so a weekday too.
test.each([
  ["2026-03-12T09:05", "2026-03-12T23:00", "en", "9:05 AM"],
  ["2026-03-11T23:59", "2026-03-12T00:01", "en", "Yesterday"],
  ["2026-03-11T23:59", "2026-03-12T00:01", "PT-br", "Ontem"],
  ["2026-03-11T23:59", "2026-03-12T00:01", "ja", "昨日"],
  ["2026-03-11T23:59", "2026-03-12T00:01", "de", "Yesterday"],
  ["2026-03-06T00:00", "2026-03-12T23:59", "en", "Fri"],
  ["2026-03-05T23:59", "2026-03-12T00:00", "en", "Mar 5"],
  ["2025-03-05T12:00", "2026-03-12T12:00", "en", "3/5/2025"],
  ["2025-12-07T12:00", "2026-01-02T12:00", "ja", "2025/12/7"],
  ["2026-03-30T12:00", "2026-03-12T12:00", "en", "Mon"],
])("%s, seen at %s in %s, reads %s", (then, now, tag, text) => {
  expect(formatConversationTimestamp(Date.parse(then), Date.parse(now), tag).replace(/\s/, " ")).toBe(text);
});

// In Lisbon the first of these days has 23 hours and the second 25; both quotients round to one
// day.
test.each([
  ["2026-03-29T12:00", "2026-03-30T12:00"],
  ["2026-10-25T12:00", "2026-10-26T12:00"],
])("%s, when the clocks changed, is yesterday on the day after", (then, now) => {
  vi.stubEnv("TZ", "Europe/Lisbon");
  expect(formatConversationTimestamp(Date.parse(then), Date.parse(now), "en")).toBe("Yesterday");
});

const photos = (count: number) => ({ kind: "image" as const, count, name: "" });

test.each<[Partial<ConversationRowVM>, string]>([
  [{ title: "  ", preview: null, previewKind: "empty" }, "Untitled, No messages yet"],
  [{ title: "https://example.com/a" }, "🔗 example.com, text"],
  [{ previewKind: "draft", preview: "see https://example.com/a" }, "Trip, Draft: see 🔗 example.com"],
  [{ previewMedia: photos(3), preview: "at the lake" }, "Trip, 📸 Photo (3): at the lake"],
  [{ previewMedia: photos(1), preview: "שלום hello" }, "Trip, \u2068📸 Photo:\u2069 שלום hello"],
  [{ previewMedia: { kind: "file", count: 1, name: "a.pdf" }, preview: null }, "Trip, 📄 a.pdf"],
  [
    { title: "*Trip*", pinned: true, archived: true, duplicated: true },
    "Pinned, Archived, Trip, Duplicated, text",
  ],
])("a row of %j is read out as “%s”", (fields, spoken) => {
  // Each label must end in "Yesterday", so the fixture's timestamp has to fall on the day before
  // this instant.
  const { label } = rowTexts(conversationRow("Trip", fields), stringsForLanguageTag("en"), "en", 86_400_000);
  expect(label).toBe(`${spoken}, Yesterday`);
});
