import type { DomainEventBus } from "@/domain";
import { Storage, storageKeys } from "@/platform/storage/keyValue";

/**
 * Removes what is kept for a conversation outside the database when it is erased. Such a key ends in "."
 * or ":" and the conversation's id.
 */
export function removeKeysOfErasedConversations(events: Pick<DomainEventBus, "subscribe">): void {
  events.subscribe((event) => {
    if (event.type !== "conversation.purged") return;
    const endings = [`.${event.conversationId}`, `:${event.conversationId}`];
    try {
      for (const key of storageKeys()) {
        if (endings.some((ending) => key.endsWith(ending))) Storage.removeItemSync(key);
      }
    } catch {
      // A store that can't be written only keeps a few values that nobody reads.
    }
  });
}
