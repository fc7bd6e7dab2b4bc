/*
 * Supplies the conversations to browse before anything is searched, read through a live query that
 * reads again on events that concern the list.
 */
import type { DomainEventBus } from "@/domain";
import type { ConversationRowVM, DatabaseClient } from "@/repositories/client";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { concernsList } from "../../list/listReloads";

const BROWSE_ROWS = 20;
/**
 * One shared array, so the result keeps its identity between renders without rows.
 */
const NO_ROWS: readonly ConversationRowVM[] = [];

export type BrowseSource = Pick<DatabaseClient["conversationList"], "listConversations">;

/** The most recent conversations, read only while the screen is seen; none when that fails. */
export function useBrowseRows(source: BrowseSource | undefined, events: DomainEventBus, active: boolean) {
  const { value, failed } = useLiveQuery({
    key: source ? "recent" : null,
    read: async () => ((await source?.listConversations()) ?? []).slice(0, BROWSE_ROWS),
    rereadOn: concernsList,
    events,
    active,
  });
  // After a failure even a value that was read before is withheld.
  return value && !failed ? value : NO_ROWS;
}
