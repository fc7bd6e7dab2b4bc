import type { AssetKind } from "@/domain";
import type { SendMessageInput } from "@/repositories/client";
import { openTestDatabase } from "./database";

/** A new notebook with one conversation, and short ways to write in it. Each send takes a second. */
export async function openTestConversation(options?: Parameters<typeof openTestDatabase>[0]) {
  const notebook = await openTestDatabase(options);
  const { db, driver, clock, ids, events } = notebook;
  const { id: conversationId } = await db.conversations.createConversation({ title: "Notes" });
  events.length = 0;

  function send(text: string, more: Partial<SendMessageInput> = {}) {
    clock.advance();
    return db.sendMessage({ conversationId, text, ...more });
  }

  return {
    ...notebook,
    conversationId,
    send,
    reply: (to: { id: string }, text = "reply") => send(text, { replyToMessageId: to.id }),
    carryOn: (from: { id: string }, text = "step") => send(text, { continueFromMessageId: from.id }),
    remove: (message: { id: string }) => db.deleteMessage({ messageId: message.id }),
    register: (kind: AssetKind, displayName: string = kind) =>
      db.assets.registerAsset({
        kind,
        displayName,
        mimeType: "a/b",
        sizeBytes: 1,
        storageKey: `m-${ids.create()}`,
      }),
    /** The types of the events delivered since the last call. */
    takeEvents: () => events.splice(0).map((event) => event.type),
    /** The texts that search can find, of one entity type. */
    async indexed(entityType: string) {
      const sql = "SELECT text FROM search_documents WHERE entity_type = ? ORDER BY id";
      return (await driver.getAllAsync<{ text: string }>(sql, [entityType])).map((row) => row.text);
    },
  };
}
