import { checkedAssetUri } from "@/media/files/assetFiles";
import { createConversationReadCache } from "@/message/conversationReadCache";
import { prefetchImage } from "@/platform/images";
import type { ConversationAvatar, DatabaseClient, PlanFeatures, Tag } from "@/repositories/client";
import { readVeil, type Veil } from "./veil";

/** What is drawn around a conversation's messages. */
export interface ChatChrome {
  avatar: ConversationAvatar | null;
  tags: readonly Tag[];
  /** Null without a background, and when its file is missing. */
  backgroundUri: string | null;
  veil: Veil;
  /** As stored, untrimmed. */
  title: string | null;
  archived: boolean;
  pinned: boolean;
}

export type ChromeSource = Pick<DatabaseClient, "events"> & { plan: Pick<PlanFeatures, "chatChrome"> };

const cache = createConversationReadCache<ChatChrome | null>(({ type }) => type === "conversation.updated");

export const concernsChrome = cache.concerns;

async function readChrome(database: ChromeSource, conversationId: string): Promise<ChatChrome | null> {
  const stored = await database.plan.chatChrome(conversationId);
  if (!stored) return null;
  const { avatar, tags, backgroundStorageKey, title, archived, pinned } = stored;
  const backgroundUri =
    backgroundStorageKey === null ? null : await checkedAssetUri({ storageKey: backgroundStorageKey });
  if (backgroundUri) prefetchImage(backgroundUri);
  return { avatar, tags, backgroundUri, veil: readVeil(conversationId), title, archived, pinned };
}

/** The chrome, if it was loaded within the last five minutes. Never starts a load. */
export function peekChatChrome(conversationId: string, now?: number): ChatChrome | undefined {
  return cache.peek(conversationId, now) ?? undefined;
}

/** Always asks the database, but joins a load under way. Null for a missing or deleted conversation. */
export function loadChatChrome(
  database: ChromeSource | null,
  conversationId: string,
): Promise<ChatChrome | null> {
  if (!database) return Promise.resolve(null);
  return cache.reload(database.events, () => readChrome(database, conversationId), conversationId);
}

/** Forgets the held chrome; a load under way goes on. */
export function dropChatChrome(conversationId: string): void {
  cache.drop(conversationId);
}
