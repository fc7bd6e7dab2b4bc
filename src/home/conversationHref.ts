import type { Href } from "@/platform/router";
import type { SearchResult } from "@/repositories/client";

export function conversationHref(id: string, params?: Record<string, string>): Href {
  return { pathname: "/conversation/[id]", params: { id, ...params } };
}

/** Where a hit leads: to its message or, when that was combined, to the combined one with the hit as its source. */
export function searchHitHref({ conversationId, messageId, collapsedIntoMessageId }: SearchResult): Href {
  if (!messageId) return conversationHref(conversationId);
  if (!collapsedIntoMessageId) return conversationHref(conversationId, { focusMessage: messageId });
  return conversationHref(conversationId, {
    focusMessage: collapsedIntoMessageId,
    provenanceOf: collapsedIntoMessageId,
    provenanceSource: messageId,
  });
}
