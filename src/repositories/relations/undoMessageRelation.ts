/*
 * Deletes a message's link of one type, after checks that all run in the same transaction as the
 * deletion. One query reads the author, the conversation's archive state and the link. From these
 * the function refuses, reports that nothing was left to remove, or goes on to delete. The repair
 * follows the deletion, and the event comes last.
 */
import { RelationUndoUnavailableError } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import { repairDetachedSubtree } from "./flowRepair";
import type { UndoMessageRelationInput } from "./types";

/**
 * The LEFT JOIN keeps the message's row when it has no such link. No row thus means an unavailable
 * message, and a null `link_id` a missing link.
 */
const SOURCE_SQL = `SELECT m.author_id, c.archived_at_ms, link.id AS link_id, link.target_message_id
  FROM messages m
  JOIN conversations c ON c.id = m.conversation_id AND c.deleted_at_ms IS NULL
  LEFT JOIN message_relations link ON link.source_message_id = m.id AND link.relation_type = ?
  WHERE m.id = ? AND m.conversation_id = ? AND m.deleted_at_ms IS NULL`;

interface SourceRow {
  author_id: string;
  archived_at_ms: number | null;
  link_id: string | null;
  target_message_id: string | null;
}

/** Removes a message's reply or continuation link, provided that it is still the one that the user saw. */
export function createUndoMessageRelation(ctx: RepositoryContext) {
  return async function undoMessageRelation(input: UndoMessageRelationInput): Promise<{ removed: boolean }> {
    const { conversationId, sourceMessageId: messageId, relationType, expectedTargetMessageId } = input;
    return withTransaction(ctx, async (ctx) => {
      const source = await ctx.driver.getFirstAsync<SourceRow>(SOURCE_SQL, [
        relationType,
        messageId,
        conversationId,
      ]);
      if (!source) throw new RelationUndoUnavailableError("message_unavailable");
      if (source.author_id !== ctx.localUserId || source.archived_at_ms !== null) {
        throw new RelationUndoUnavailableError("read_only");
      }
      // Tested before the target, so undoing twice returns `removed: false` without an event,
      // where the comparison would throw "relation_changed".
      if (source.link_id === null) return { removed: false };
      if (source.target_message_id !== expectedTargetMessageId) {
        throw new RelationUndoUnavailableError("relation_changed");
      }
      await ctx.driver.runAsync("DELETE FROM message_relations WHERE id = ?", [source.link_id]);
      await repairDetachedSubtree(ctx.driver, messageId);
      ctx.emit({
        type: "relation.removed",
        conversationId,
        messageId,
        targetMessageId: expectedTargetMessageId,
        relationType,
      });
      return { removed: true };
    });
  };
}
