import { useEffect } from "react";
import { conversationHref } from "@/conversation/shared/conversationHref";
import { markConversationOpenRequested } from "@/diagnostics/performanceProbes";
import { beginTransition } from "@/diagnostics/transitionProbes";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { runAfterInteractions } from "@/platform/idle";
import type { SearchResult } from "@/repositories/client";
import { useRouter } from "@/shell/navigation/navigation";
import { searchHitHref } from "./searchHitHref";

/** The ways from the home into a conversation, whose screen is fetched as soon as the browser has time. */
export function useOpenConversation() {
  const router = useRouter();
  useEffect(() => runAfterInteractions(() => router.preload(conversationHref("any"))), [router]);

  const openConversation = useLatestCallback((id: string) => {
    // A press may wait for its data; by then a second one may have led away.
    if (router.state.getSnapshot().top.pathname !== "/") return;
    markConversationOpenRequested(id);
    beginTransition("chat_open");
    router.push(conversationHref(id));
  });
  const openSearchResult = (result: SearchResult) => {
    markConversationOpenRequested(result.conversationId);
    router.push(searchHitHref(result));
  };
  return { openConversation, openSearchResult };
}
