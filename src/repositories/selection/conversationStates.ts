import type { SqlDriver } from "@/database";
import { CONVERSATION_SELECTION_MAX, SelectionInvalidError } from "@/domain";
import { LIST, toList } from "../sqlList";

export interface ConversationState {
  /** In the trash. */
  deleted: boolean;
  archived: boolean;
}

/** An id without a row is absent from the map. */
export async function readConversationStates(
  driver: SqlDriver,
  conversationIds: readonly string[],
): Promise<Map<string, ConversationState>> {
  const rows = await driver.getAllAsync<{ id: string; deleted: number; archived: number }>(
    `SELECT id, deleted_at_ms IS NOT NULL AS deleted, archived_at_ms IS NOT NULL AS archived
     FROM conversations WHERE id IN ${LIST}`,
    [toList(conversationIds)],
  );
  return new Map(rows.map((row) => [row.id, { deleted: row.deleted === 1, archived: row.archived === 1 }]));
}

export async function readConversationState(
  driver: SqlDriver,
  conversationId: string,
): Promise<ConversationState | null> {
  return (await readConversationStates(driver, [conversationId])).get(conversationId) ?? null;
}

/** The ids without repeats, in order of first occurrence; refuses an empty or oversized selection. */
export function selectedConversations(conversationIds: readonly string[]): string[] {
  const distinct = [...new Set(conversationIds)];
  if (distinct.length === 0) throw new SelectionInvalidError("empty");
  if (distinct.length > CONVERSATION_SELECTION_MAX) throw new SelectionInvalidError("too_many");
  return distinct;
}

/** Splits the ids, keeping their order; the first one without a row refuses the whole selection. */
export async function splitByTrash(
  driver: SqlDriver,
  conversationIds: readonly string[],
): Promise<{ live: string[]; trashed: string[] }> {
  const states = await readConversationStates(driver, conversationIds);
  const live: string[] = [];
  const trashed: string[] = [];
  for (const id of conversationIds) {
    const state = states.get(id);
    if (!state) throw new SelectionInvalidError("invalid_selection", id);
    (state.deleted ? trashed : live).push(id);
  }
  return { live, trashed };
}
