/*
 * Gives the home its ways into a conversation: by id, by card, by message and by search result.
 * Each one marks the request for the performance probes before it pushes a route. Only a card
 * brings a spatial entry, whose token travels with the route as the arrival.
 */
import { useEffect } from "react";
import { conversationHref } from "@/conversation/shared/conversationHref";
import { markConversationOpenRequested } from "@/diagnostics/performanceProbes";
import { beginTransition } from "@/diagnostics/transitionProbes";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { runAfterInteractions } from "@/platform/idle";
import type { SearchResult } from "@/repositories/client";
import { useRouter } from "@/shell/navigation/navigation";
import { type SpatialEntry, type SpatialNavigation, useSpatialNavigation } from "@/shell/SpatialNavigation";
import { searchHitHref } from "./searchHitHref";

/** Opens with the card's picture pending, and takes that back if the opening fails. */
function withArrival(
  spatial: SpatialNavigation | null,
  card: SpatialEntry,
  open: (arrival?: { spatialEntry: string }) => void,
): void {
  // Without spatial navigation, or when begin gives no token, the opening goes on with no arrival.
  const token = spatial?.begin(card);
  try {
    open(token ? { spatialEntry: token } : undefined);
  } catch (error) {
    // The pending entry is ended before the error goes on to the caller; otherwise it would
    // outlast an opening that never happened.
    if (token) spatial?.finish(token);
    throw error;
  }
}

/** The ways from the home into a conversation, whose screen is fetched as soon as the browser has time. */
export function useOpenConversation() {
  const router = useRouter();
  const spatial = useSpatialNavigation();
  // The id only completes the address, as it is the screen that gets preloaded. What
  // runAfterInteractions returns serves as the effect's cleanup.
  useEffect(() => runAfterInteractions(() => router.preload(conversationHref("any"))), [router]);

  // A transition begins here only without an arrival. openCard without a token passes undefined
  // and so gets one as well.
  const openConversation = useLatestCallback((id: string, arrival?: { spatialEntry: string }) => {
    markConversationOpenRequested(id);
    if (!arrival) beginTransition("chat_open");
    router.push(conversationHref(id, undefined, arrival));
  });
  const openCard = useLatestCallback((card: SpatialEntry) =>
    withArrival(spatial, card, (arrival) => openConversation(card.conversation.id, arrival)),
  );
  const openMessage = (id: string, messageId: string) => {
    markConversationOpenRequested(id);
    router.push(conversationHref(id, messageId));
  };
  const openSearchResult = (result: SearchResult) => {
    markConversationOpenRequested(result.conversationId);
    router.push(searchHitHref(result));
  };
  return { openConversation, openCard, openMessage, openSearchResult };
}
