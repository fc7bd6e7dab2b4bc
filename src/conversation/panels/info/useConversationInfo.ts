import { conversationsOf, type DomainEvent } from "@/domain";
import type { ConversationAsset, ConversationLink } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

const NO_ITEMS: ConversationAsset[] = [];
const NO_LINKS: ConversationLink[] = [];

export type ConversationInfo = ReturnType<typeof useConversationInfo>;

/** What the info pages show, read anew each time they are presented. A read that fails keeps what was known. */
export function useConversationInfo(conversationId: string, presented: boolean) {
  const { conversations, activity, assets } = useDatabase();
  const each = {
    key: conversationId,
    active: presented,
    // The viewer opens over the gallery, and deletes and moves messages there.
    rereadOn: (event: DomainEvent) =>
      event.type.startsWith("message.") && conversationsOf(event).includes(conversationId),
  };
  const record = useLiveQuery({ ...each, read: () => conversations.getConversation(conversationId) });
  const totals = useLiveQuery({ ...each, read: () => activity.getConversationTotals(conversationId) });
  const items = useLiveQuery({ ...each, read: () => assets.listConversationAssets(conversationId) });
  const links = useLiveQuery({ ...each, read: () => activity.getConversationLinks(conversationId) });
  return {
    loaded: record.value !== undefined || record.failed,
    conversation: record.value ?? null,
    messageCount: totals.value?.messageCount ?? null,
    items: items.value ?? NO_ITEMS,
    links: links.value ?? NO_LINKS,
    async rename(title: string | null): Promise<void> {
      await conversations.renameConversation(conversationId, title);
      await record.reload();
    },
  };
}
