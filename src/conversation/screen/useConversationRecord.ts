import { useState } from "react";
import { countRender } from "@/diagnostics/performanceProbes";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import type { Conversation } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import type { ChatChrome } from "./chrome/chatChrome";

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

const MISSING: ConversationRecord = {
  title: null,
  duplicated: false,
  missing: true,
  archived: null,
  pinned: false,
  settled: true,
};

/** What the chrome says until the record is read. A deleted conversation has none. */
function recordFrom(chrome: ChatChrome | null): ConversationRecord {
  return {
    title: chrome ? (chrome.title?.trim() ?? "") : null,
    duplicated: false,
    missing: false,
    archived: chrome?.archived ?? null,
    pinned: chrome?.pinned ?? false,
    settled: false,
  };
}

function recordOf(conversation: Conversation | null): ConversationRecord {
  if (!conversation || conversation.deletedAt !== null) return MISSING;
  countRender("why_meta");
  return {
    title: conversation.title?.trim() ?? "",
    duplicated: conversation.duplicatedAt !== undefined,
    missing: false,
    archived: conversation.archivedAt !== null,
    pinned: conversation.pinnedAt !== null,
    settled: true,
  };
}

/**
 * The conversation's own facts: at first from its chrome, since a message may be held before every answer is there,
 * then as stored. `amend` shows a change at once.
 */
export function useConversationRecord(conversationId: string, chrome: ChatChrome | null, active: boolean) {
  const db = useDatabase();
  const {
    value = recordFrom(chrome),
    failed,
    change,
  } = useLiveQuery({
    key: conversationId,
    read: () => db.conversations.getConversation(conversationId).then(recordOf),
    rereadOn: (event) =>
      event.conversationId === conversationId &&
      (event.type === "conversation.updated" || event.type === "conversation.restored"),
    // Read again on return: a screen above may have put the conversation into the Recycle Bin.
    active,
  });
  useChangeCauses({ metadata: value });

  // One that has gone keeps the name it was last seen under.
  const [title, setTitle] = useState(value.title);
  if (!value.missing && title !== value.title) setTitle(value.title);

  const record = failed ? { ...value, title: null, settled: true } : { ...value, title };
  const amend = (facts: Partial<ConversationRecord>) => change((held = value) => ({ ...held, ...facts }));
  return { record, amend };
}
