import { useEffect, useRef } from "react";
import type { DomainEvent, DomainEventBus } from "@/domain";
import type { ConversationRowVM, DatabaseClient } from "@/repositories/client";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { useLiveQuery } from "@/shell/useLiveQuery";

const BROWSE_ROWS = 20;
const NO_ROWS: readonly ConversationRowVM[] = [];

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
  const { value, failed } = useLiveQuery({
    key: source ? "recent" : null,
    read: async () => ((await source?.listConversations()) ?? []).slice(0, BROWSE_ROWS),
    rereadOn: ({ type }) => CHANGES_ROWS.has(type),
    events,
    active,
  });
  return value && !failed ? value : NO_ROWS;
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
