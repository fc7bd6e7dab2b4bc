import { useEffect, useEffectEvent, useLayoutEffect, useState } from "react";
import { countRender } from "@/diagnostics/performanceProbes";
import { createGeneration } from "@/lib/generation";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { Conversation } from "@/repositories/client";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { peekChatChrome } from "./chrome/chatChrome";
import type { ConversationScreenProps } from "./screenProps";

export interface ConversationRecord {
  /** Trimmed, and empty for an untitled conversation; null while it isn't known. */
  title: string | null;
  duplicated: boolean;
  /** It doesn't exist, or lies in the Recycle Bin. */
  missing: boolean;
  /** Null while it isn't known. */
  archived: boolean | null;
  pinned: boolean;
  /** A read has ended, however it went. */
  settled: boolean;
}

function cachedRecord(conversationId: string): ConversationRecord {
  const chrome = peekChatChrome(conversationId);
  return {
    title: chrome ? (chrome.title?.trim() ?? "") : null,
    duplicated: false,
    missing: false,
    archived: chrome?.archived ?? null,
    pinned: chrome?.pinned ?? false,
    settled: false,
  };
}

function factsOf(conversation: Conversation | null): Partial<ConversationRecord> {
  if (!conversation || conversation.deletedAt !== null) return { missing: true, archived: null };
  countRender("why_meta");
  return {
    title: conversation.title?.trim() ?? "",
    duplicated: conversation.duplicatedAt !== undefined,
    missing: false,
    archived: conversation.archivedAt !== null,
    pinned: conversation.pinnedAt !== null,
  };
}

/** The conversation's own facts: from the cache at first, then as stored. `amend` shows a change at once. */
export function useConversationRecord({
  conversationId,
  conversationRepository,
  events,
  active = true,
}: ConversationScreenProps) {
  const [record, setRecord] = useState(() => cachedRecord(conversationId));
  const [reads] = useState(createGeneration);
  const amend = (facts: Partial<ConversationRecord>) => setRecord((held) => ({ ...held, ...facts }));

  const read = useLatestCallback(() => {
    const isCurrent = reads.next();
    void conversationRepository
      .getConversation(conversationId)
      .then(factsOf, () => ({ title: null }))
      .then((facts) => isCurrent() && amend({ ...facts, settled: true }));
  });

  // Asked before the timeline asks for its rows, so that the dock stands when they come.
  useLayoutEffect(() => {
    read();
    return reads.cancel;
  }, [read, reads, conversationRepository]);

  // A screen above may have put the conversation into the Recycle Bin.
  const readAgain = useEffectEvent(() => record.settled && read());
  useEffect(() => {
    if (active) readAgain();
  }, [active]);

  useDomainEvents(events, (event) => {
    if (event.type === "conversation.updated" && event.conversationId === conversationId) read();
  });

  return { record, amend };
}
