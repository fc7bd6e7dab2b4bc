/*
 * Checks how a stored message becomes what a view draws, by sending one message and laying changed
 * fields over it for each case.
 */
import { expect, test } from "vitest";
import { GUIDE_AUTHOR_ID } from "@/domain";
import type { MessageWithRelation } from "@/repositories/client";
import { openTestConversation } from "@/testing/conversation";
import { toMessageViewModel } from "./messageViewModel";

const { db, send } = await openTestConversation();
const stored = await send("Hello");
const view = (changes: Partial<MessageWithRelation>) =>
  toMessageViewModel({ ...stored, ...changes }, db.localUserId);

// A `deletedAt` of 0 still means deleted, because the check is against null and not for
// truthiness. A null text turns into an empty string without setting that flag.
test.each([
  [{}, { text: "Hello", isOwn: true, isGuide: false, isDeleted: false }],
  [{ authorId: GUIDE_AUTHOR_ID }, { isOwn: false, isGuide: true }],
  [{ deletedAt: 0 }, { text: "Hello", isDeleted: true }],
  [{ text: null }, { text: "", isDeleted: false }],
])("a message with %o shows as %o", (changes, expected) => {
  expect(view(changes)).toMatchObject(expected);
});

test("tells a list that wasn't loaded from an empty one", () => {
  expect(view({})).not.toHaveProperty("assets");
  expect(view({ assets: [] }).assets).toEqual([]);
});
