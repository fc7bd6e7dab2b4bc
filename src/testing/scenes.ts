import type { AssetRegisterInput, SendMessageInput } from "@/repositories/client";
import { openTestDatabase } from "./database";

export type Scene = Awaited<ReturnType<typeof openScene>>;

/** A test notebook with one conversation, `home`, and short ways to fill it. Each answers the new id. */
export async function openScene() {
  const notebook = await openTestDatabase();
  const { db, clock, ids, events } = notebook;
  const conversation = async (title?: string) => (await db.conversations.createConversation({ title })).id;
  const home = await conversation("Home");
  return {
    ...notebook,
    home,
    conversation,
    /** A second later than the last one, and into `home` unless told otherwise. */
    async send(text: string, more: Partial<SendMessageInput> = {}) {
      clock.advance();
      return (await db.sendMessage({ conversationId: home, text, ...more })).id;
    },
    async asset(more: Partial<AssetRegisterInput> = {}) {
      const input = { mimeType: "image/png", displayName: "photo", sizeBytes: 100, ...more };
      return (await db.assets.registerAsset({ kind: "image", storageKey: `m-${ids.create()}`, ...input })).id;
    },
    merge: (...sourceMessageIds: string[]) =>
      db.mergeMessages({ conversationId: home, sourceMessageIds, text: "combined" }),
    trash: (...conversationIds: string[]) => db.deleteConversations({ conversationIds }),
    texts: async (conversationId = home) =>
      (await db.messages.getLatestMessages(conversationId, 500)).map((message) => message.text),
    /** The types of the events that the action delivers. */
    async eventsOf(action: () => Promise<unknown>) {
      events.length = 0;
      await action();
      return events.map((event) => event.type);
    },
  };
}
