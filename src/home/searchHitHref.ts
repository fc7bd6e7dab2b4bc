import { conversationHref } from "@/conversation/shared/conversationHref";
import type { Href } from "@/platform/routing/router";
import type { SearchResult } from "@/repositories/client";

/**
 * Where a hit leads: to its message or, when that was combined, to the combined one with the hit as its source.
 * The draft of an answer opens in the view where it was written.
 */
export function searchHitHref({
  conversationId: id,
  messageId,
  focusKind: draft,
  collapsedIntoMessageId: combined,
}: SearchResult): Href {
  if (messageId && draft) return conversationHref(id, messageId, { draft });
  if (!messageId || !combined) return conversationHref(id, messageId ?? undefined);
  return conversationHref(id, combined, { provenanceOf: combined, provenanceSource: messageId });
}
