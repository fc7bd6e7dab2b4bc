import type { SqlDriver } from "@/database";

export interface LiveMessage {
  conversationId: string;
  authorId: string;
  text: string | null;
  /** Of its conversation. */
  archived: boolean;
}

/** What a command must know of a message that is not deleted and not in the trash; null for any other. */
export async function readLiveMessage(driver: SqlDriver, messageId: string): Promise<LiveMessage | null> {
  const row = await driver.getFirstAsync<Omit<LiveMessage, "archived"> & { archived: number }>(
    `SELECT c.id AS conversationId, m.author_id AS authorId, m.text, c.archived_at_ms IS NOT NULL AS archived
     FROM messages m JOIN conversations c ON c.id = m.conversation_id
     WHERE m.id = ? AND m.deleted_at_ms IS NULL AND c.deleted_at_ms IS NULL`,
    [messageId],
  );
  return row && { ...row, archived: row.archived === 1 };
}
