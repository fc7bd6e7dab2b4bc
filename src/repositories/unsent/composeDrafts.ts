/*
 * Stores, reads and deletes the unsent text of a conversation, with one row for each conversation
 * in the drafts table. A write to that row and the matching change to its search document share a
 * transaction, so that the two succeed or fail together. Inside it the parameter ctx hides the
 * outer one, so that statements and events go through the transaction's own context.
 */
import { removeSearchDocument, upsertSearchDocument } from "@/database";
import { type RepositoryContext, withTransaction } from "../context";
import { DRAFT_COLUMNS, type DraftRow, toDraft } from "../records/rows";
import type { Draft } from "../records/types";
import type { DraftInput } from "./types";

/**
 * The numbered ?1 lets one bound id serve both places. EXISTS gives 1 while the conversation is
 * live, and 0 when it is in the trash or doesn't exist.
 */
const READ_SQL = `SELECT ${DRAFT_COLUMNS},
    EXISTS (SELECT 1 FROM conversations WHERE id = ?1 AND deleted_at_ms IS NULL) AS conversation_live
  FROM drafts WHERE conversation_id = ?1`;

type StoredDraft = DraftRow & { conversation_live: number };

export type DraftRepository = ReturnType<typeof createDraftRepository>;

/** The one compose draft of each conversation. */
export function createDraftRepository(ctx: RepositoryContext) {
  return {
    async getDraft(conversationId: string): Promise<Draft | null> {
      const row = await ctx.driver.getFirstAsync<StoredDraft>(READ_SQL, [conversationId]);
      return row && toDraft(row);
    },

    /** The draft of a conversation in the trash is stored too, but search doesn't find it. */
    async upsertDraft(input: DraftInput): Promise<Draft> {
      const { conversationId, text, marksJson = null, mode = "compose", targetMessageId = null } = input;
      const now = ctx.clock.now();
      return withTransaction(ctx, async (ctx) => {
        await ctx.driver.runAsync(
          `INSERT INTO drafts (${DRAFT_COLUMNS}) VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?6)
           ON CONFLICT (conversation_id) DO UPDATE
           SET mode = ?2, target_message_id = ?3, text = ?4, marks_json = ?5, updated_at_ms = ?6`,
          [conversationId, mode, targetMessageId, text, marksJson, now],
        );
        // Read back rather than built from the input: on a conflict the row keeps its first
        // creation time, which the input doesn't know. The same read tells whether search may have
        // the text.
        const row = (await ctx.driver.getFirstAsync(READ_SQL, [conversationId])) as StoredDraft;
        await upsertSearchDocument(ctx.driver, {
          entityType: "draft_text",
          entityId: conversationId,
          messageId: null,
          conversationId,
          text: row.conversation_live ? row.text : null,
          updatedAt: now,
        });
        ctx.emit({ type: "draft.updated", conversationId });
        return toDraft(row);
      });
    },

    deleteDraft(conversationId: string): Promise<void> {
      return withTransaction(ctx, async (ctx) => {
        const { changes } = await ctx.driver.runAsync("DELETE FROM drafts WHERE conversation_id = ?", [
          conversationId,
        ]);
        await removeSearchDocument(ctx.driver, "draft_text", conversationId);
        // Deleting a draft that isn't there changes nothing, so no event goes out.
        if (changes > 0) ctx.emit({ type: "draft.updated", conversationId });
      });
    },
  };
}
