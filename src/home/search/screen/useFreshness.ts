import { useEffect, useRef, useState } from "react";
import type { DomainEvent, DomainEventBus } from "@/domain";
import { createGeneration } from "@/lib/generation";
import type { ConversationRowVM, DatabaseClient } from "@/repositories/client";
import { useDomainEvents } from "@/shell/useDomainEvents";

const BROWSE_ROWS = 20;

const CHANGES_ROWS = new Set<DomainEvent["type"]>([
  "conversation.created",
  "conversation.updated",
  "conversation.deleted",
  "message.created",
  "message.deleted",
  "draft.updated",
]);

export type BrowseSource = Pick<DatabaseClient["conversationList"], "listConversations">;

/** The most recent conversations, read only while the screen is seen; none when that fails. */
export function useBrowseRows(source: BrowseSource | undefined, events: DomainEventBus, active: boolean) {
  const [rows, setRows] = useState<readonly ConversationRowVM[]>([]);
  const [revision, setRevision] = useState(0);
  useDomainEvents(events, ({ type }) => {
    if (active && CHANGES_ROWS.has(type)) setRevision((last) => last + 1);
  });
  useEffect(() => {
    if (!source || !active) return;
    const generation = createGeneration();
    const isCurrent = generation.next();
    void source
      .listConversations()
      .catch(() => [])
      .then((all) => isCurrent() && setRows(all.slice(0, BROWSE_ROWS)));
    return generation.cancel;
  }, [source, active, revision]);
  return rows;
}

/** Refreshes when the data change. A covered screen does so once, when it is seen again. */
export function useRefreshOnChange(events: DomainEventBus, active: boolean, refresh: () => void): void {
  const stale = useRef(false);
  useDomainEvents(events, ({ type }) => {
    if (!type.startsWith("message.") && !CHANGES_ROWS.has(type)) return;
    stale.current = !active;
    if (active) refresh();
  });
  useEffect(() => {
    if (!active || !stale.current) return;
    stale.current = false;
    refresh();
  }, [active, refresh]);
}
