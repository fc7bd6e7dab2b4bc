import type { AssetRegisterInput, SendMessageInput } from "@/repositories/client";
import { openTestConversation } from "./conversation";

/** The test conversation, as `home`, for commands that take ids: whatever makes something answers its id. */
export async function openScene() {
  const notebook = await openTestConversation();
  const { db, ids, takeEvents, conversationId: home } = notebook;
  const conversation = async (title?: string) => (await db.conversations.createConversation({ title })).id;
  return {
    ...notebook,
    home,
    conversation,
    /** A second later than the last one, and into `home` unless given another. */
    send: async (text: string, more?: Partial<SendMessageInput>) => (await notebook.send(text, more)).id,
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
      takeEvents();
      await action();
      return takeEvents();
    },
  };
}
