/*
 * Keeps the unsaved edit of an existing message, at most one for each conversation. Reading and
 * writing both check the message with isEditableTarget, in the same transaction as the statement
 * that depends on the answer. A session may outlast its message in the table until the next read,
 * which drops it and answers null.
 */
import type { SqlDriver } from "@/database";
import { MessageNotFoundError } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import { EDIT_SESSION_COLUMNS, type EditSessionRow, toEditSession } from "../records/rows";
import type { EditSession } from "../records/types";
import type { EditSessionInput } from "./types";

const READ_SQL = `SELECT ${EDIT_SESSION_COLUMNS} FROM edit_sessions WHERE conversation_id = ?`;
const DELETE_SQL = "DELETE FROM edit_sessions WHERE conversation_id = ?";

/** Whether the message stands in that conversation and isn't deleted. */
export async function isEditableTarget(
  driver: SqlDriver,
  conversationId: string,
  messageId: string,
): Promise<boolean> {
  const row = await driver.getFirstAsync(
    "SELECT 1 FROM messages WHERE id = ? AND conversation_id = ? AND deleted_at_ms IS NULL",
    [messageId, conversationId],
  );
  // An unknown id, a message of another conversation and a deleted message all match no row, and
  // so all come out as false.
  return row !== null;
}

/** Ends every unsaved edit of the message, inside the caller's transaction. */
export async function clearEditSessionsForMessage(driver: SqlDriver, messageId: string): Promise<void> {
  await driver.runAsync("DELETE FROM edit_sessions WHERE message_id = ?", [messageId]);
}

export type EditSessionRepository = ReturnType<typeof createEditSessionRepository>;

/** The one unsaved edit of each conversation. */
export function createEditSessionRepository(ctx: RepositoryContext) {
  return {
    /** Drops a session whose message has been deleted or has left the conversation. */
    getEditSession(conversationId: string): Promise<EditSession | null> {
      // This is a read, yet it needs a transaction: it may delete the row that it has just judged,
      // and nothing may replace that row in between.
      return withTransaction(ctx, async (ctx) => {
        const row = await ctx.driver.getFirstAsync<EditSessionRow>(READ_SQL, [conversationId]);
        if (!row) return null;
        if (await isEditableTarget(ctx.driver, conversationId, row.message_id)) return toEditSession(row);
        await ctx.driver.runAsync(DELETE_SQL, [conversationId]);
        return null;
      });
    },

    async upsertEditSession(input: EditSessionInput): Promise<EditSession> {
      const { conversationId, messageId, text, marksJson = null } = input;
      const now = ctx.clock.now();
      return withTransaction(ctx, async (ctx) => {
        // Thrown before the insert, so a refused edit leaves the conversation's earlier session as
        // it was.
        if (!(await isEditableTarget(ctx.driver, conversationId, messageId)))
          throw new MessageNotFoundError(messageId);
        // The conflict is on the conversation alone: when message A has an unsaved edit and one
        // for message B is stored, B takes over the row and the text for A is gone.
        await ctx.driver.runAsync(
          `INSERT INTO edit_sessions (${EDIT_SESSION_COLUMNS}) VALUES (?1, ?2, ?3, ?4, ?5, ?5)
           ON CONFLICT (conversation_id) DO UPDATE SET message_id = ?2, text = ?3, marks_json = ?4, updated_at_ms = ?5`,
          [conversationId, messageId, text, marksJson, now],
        );
        return toEditSession((await ctx.driver.getFirstAsync(READ_SQL, [conversationId])) as EditSessionRow);
      });
    },

    async deleteEditSession(conversationId: string): Promise<void> {
      await withTransaction(ctx, (ctx) => ctx.driver.runAsync(DELETE_SQL, [conversationId]));
    },
  };
}
