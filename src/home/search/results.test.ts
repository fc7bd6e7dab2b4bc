/*
 * Checks the sentence that is spoken for a hit, the grouping of media hits by conversation, and
 * the choice of hits for the entry bar. Each case starts from a ready-made hit or row and
 * overrides the fields it is about. The functions under test are called directly, without a screen
 * or a database.
 */
import { expect, test } from "vitest";
import type { Asset, SearchResult } from "@/repositories/client";
import { conversationRow } from "@/testing/conversationRows";
import { searchHit } from "@/testing/searchHits";
import { topHits } from "./entry/topHits";
import { describeSearchResult } from "./results";
import { groupMediaResults } from "./screen/items";

/**
 * The asset can be empty because the spoken sentence reads nothing of the media but its kind.
 */
const media = (kind: "video" | "image") => ({ assetId: "a", kind, name: "", asset: {} as Asset });

test.each<[Partial<SearchResult>, string]>([
  [{ conversationArchived: true }, "Message in Trip, archived: night train, Yesterday"],
  [{ entityType: "conversation_title" }, "Conversation Trip, Yesterday"],
  [{ entityType: "draft_text", conversationTitle: " " }, "Draft in Untitled: night train, Yesterday"],
  [{ media: media("video"), snippet: "" }, "Media in Trip: Video, Yesterday"],
  [{ media: media("image") }, "Media in Trip: Photo, night train, Yesterday"],
  [
    { snippet: "", attachments: { kind: "image", count: 3, name: "" } },
    "Message in Trip: 3 photos, Yesterday",
  ],
])("a hit is spoken: %j", (more, sentence) => {
  // The snippet carries two marker characters and a line break, and the expected sentences hold
  // plain "night train". Months count from 0, so the dates are 4 and 5 March, which gives
  // "Yesterday".
  const hit = searchHit("m", {
    snippet: "\uE000night\uE001\ntrain",
    timestamp: +new Date(2026, 2, 4),
    ...more,
  });
  expect(describeSearchResult(hit, +new Date(2026, 2, 5))).toBe(sentence);
});

test("media hits are grouped by conversation, in the order of their first hits", () => {
  const other = searchHit("b", { conversationId: "other", conversationTitle: null });
  const groups = groupMediaResults([searchHit("a"), other, searchHit("c")], "Untitled");
  expect(groups.map(({ title, results }) => [title, ...results.map((hit) => hit.documentId)])).toEqual([
    ["Trip", "a", "c"],
    ["Untitled", "b"],
  ]);
});

// " UNT" finds the row without a title through the word "Untitled", whatever the case and the
// space in front. That row takes one of the five places, so the draft "d" drops out.
test.each([
  [" UNT", ["t", "conversation_title:nameless", "m1", "m2", "m3"]],
  ["train", ["t", "m1", "m2", "m3", "d"]],
])("the bar's five hits for %j", (query, documents) => {
  const hits = (...ids: string[]) => ids.map((id) => searchHit(id));
  const search = { query, conversations: hits("t"), messages: hits("m1", "m2", "m3"), drafts: hits("d") };
  const rows = [conversationRow("named"), conversationRow("nameless", { title: null })];
  const found = topHits(search, rows, "Untitled", "en");
  expect(found.map((hit) => hit.documentId)).toEqual(documents);
});
