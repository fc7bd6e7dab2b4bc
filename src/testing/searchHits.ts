/*
 * Builds a complete search result from one id, which also serves as the message id, the snippet
 * and the cursor's document.
 */
import type { SearchResult } from "@/repositories/client";

/** A hit on a message of the conversation "Trip". */
export function searchHit(documentId: string, more: Partial<SearchResult> = {}): SearchResult {
  // The spread is shallow: a `cursor` in `more` replaces the whole default.
  return {
    documentId,
    entityType: "message_text",
    conversationId: "trip",
    conversationTitle: "Trip",
    conversationArchived: false,
    messageId: documentId,
    collapsedIntoMessageId: null,
    snippet: documentId,
    timestamp: 0,
    updatedAt: 0,
    cursor: { rank: 0, updatedAt: 0, documentId },
    ...more,
  };
}
