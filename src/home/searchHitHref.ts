import { conversationHref } from "@/conversation/shared/conversationHref";
import type { Href } from "@/platform/routing/router";
import type { SearchResult } from "@/repositories/client";

/** Where a hit leads: to its message or, when that was combined, to the combined one with the hit as its source. */
export function searchHitHref({
  conversationId: id,
  messageId,
  collapsedIntoMessageId: combined,
}: SearchResult): Href {
  if (!messageId || !combined) return conversationHref(id, messageId ?? undefined);
  return conversationHref(id, combined, { provenanceOf: combined, provenanceSource: messageId });
}
