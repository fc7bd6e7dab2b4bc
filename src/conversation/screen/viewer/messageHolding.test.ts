/*
 * Checks that the search for an attachment's owner goes down through nested combinations to the
 * message it was sent with.
 */
import { expect, test } from "vitest";
import { openTestDatabase } from "@/testing/database";
import { messageHolding } from "./messageHolding";

test("a photo in a twice combined message belongs to the message that it was sent with", async () => {
  const { db } = await openTestDatabase();
  const { id: conversationId } = await db.conversations.createConversation();
  const photo = await db.assets.registerAsset({
    kind: "image",
    mimeType: "image/png",
    displayName: "Tram",
    sizeBytes: 1,
    storageKey: "photo",
  });
  const send = async (text: string, assetIds: string[] = []) =>
    (await db.sendMessage({ conversationId, text, assetIds })).id;
  const combine = async (...sourceMessageIds: string[]) =>
    (await db.mergeMessages({ conversationId, sourceMessageIds, text: "combined" })).message.id;

  const sent = await send("", [photo.id]);
  // The inner combination holds "a" and the photo's message, the outer one "c" and the inner one.
  const combined = await combine(await send("c"), await combine(await send("a"), sent));

  // The search takes two steps down: from the outer message to the inner one through its merged
  // assets, then to `sent`, which holds the photo itself.
  expect((await messageHolding(db, combined, photo.id))?.id).toBe(sent);
});
