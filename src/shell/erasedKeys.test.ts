/*
 * Checks that erasing a conversation removes its stored keys, while moving it to the trash
 * doesn't. The database's own events drive the removal, so the subscription must stand before the
 * purge.
 */
import { expect, test, vi } from "vitest";
import { storedValues } from "@/platform/fakes/keyValue";
import { openScene } from "@/testing/scenes";
import { removeKeysOfErasedConversations } from "./erasedKeys";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

test("a conversation's keys stay while it is in the trash, and go when it is erased", async () => {
  const { db, home, conversation } = await openScene();
  const erased = await conversation();
  const keysOf = (id: string) =>
    ["orvelline.chat.geometry.", "orvelline.background.veil.", "composer-tray:"].map((prefix) => prefix + id);
  for (const key of [...keysOf(home), ...keysOf(erased)]) storedValues.set(key, "1");
  removeKeysOfErasedConversations(db.events);

  await db.conversations.softDeleteConversation(erased);
  // Three prefixes for two conversations make six keys, the trashed one's included.
  expect(storedValues.size).toBe(6);
  await db.purgeConversations({ conversationIds: [erased] });
  expect([...storedValues.keys()]).toEqual(keysOf(home));
});
