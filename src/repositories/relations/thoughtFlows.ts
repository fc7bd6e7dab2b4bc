/*
 * Reads the whole tree of replies under a message from the flow index, and rebuilds that index on
 * request. An index row names a message, the point it hangs from and its depth, so a cluster of
 * any depth is found by one lookup on the point, without recursion. The count and the page share
 * one condition, which keeps the total in step with what paging lists.
 */
import { rebuildFlowIndex } from "@/database";
import { type RepositoryContext, withTransaction } from "../context";
import { keysetSql } from "../paging";
import { hasRelationSql, messageWithRelationSelect } from "../records/messageSelect";
import { readReachable, readRelatedPage } from "./relatedMessages";
import type { FlowIndexCounts, RelationPageOptions, ReplyClusterPage } from "./types";

/** A condition on a row of the flow index: its message is a live reply that continues nothing. */
export function attachedReplySql(alias: string): string {
  return `(${alias}.flow_kind = 'reply'
    AND EXISTS (SELECT 1 FROM messages attached WHERE attached.id = ${alias}.message_id AND attached.deleted_at_ms IS NULL)
    AND NOT ${hasRelationSql(`${alias}.message_id`, "continuation")})`;
}

const ATTACHED = `WHERE flow.point_message_id = ? AND ${attachedReplySql("flow")}`;
const COUNT_SQL = `SELECT count(*) AS count FROM message_flow_index flow ${ATTACHED}`;
/**
 * Pages by the index's own time and id. The time is copied from the message when the row is
 * written, so a cursor taken from the last message fits these columns.
 */
const PAGE_SQL = `
  ${messageWithRelationSelect("", "message_flow_index flow CROSS JOIN messages m ON m.id = flow.message_id")}
  ${ATTACHED} AND ${keysetSql("newer", "flow.created_at_ms", "flow.message_id")}`;

export function createThoughtFlowRepository(ctx: RepositoryContext) {
  return {
    /** The replies of every depth under a message, in order of creation. */
    async getReplyCluster(
      attachmentMessageId: string,
      options: RelationPageOptions = {},
    ): Promise<ReplyClusterPage | null> {
      const attachment = await readReachable(ctx.driver, attachmentMessageId);
      if (!attachment) return null;
      // Counts the whole cluster, not the page, so `replyCount` stays the same whatever the cursor
      // or limit.
      const attached = await ctx.driver.getFirstAsync<{ count: number }>(COUNT_SQL, [attachmentMessageId]);
      const { messages, nextCursor } = await readRelatedPage(
        ctx.driver,
        PAGE_SQL,
        attachmentMessageId,
        options,
      );
      const attachmentAvailable = attachment.deletedAt === null;
      return {
        attachmentMessageId,
        conversationId: attachment.conversationId,
        attachment: attachmentAvailable ? attachment : null,
        attachmentAvailable,
        replyCount: attached?.count ?? 0,
        replies: messages,
        nextCursor,
      };
    },

    rebuildFlowIndex(): Promise<FlowIndexCounts> {
      // The inner `ctx` hides the outer one on purpose of scope: both the rebuild and the count
      // have to run on the transaction's driver.
      return withTransaction(ctx, async (ctx) => {
        // This calls the imported function, not the method around it, because a method's name
        // isn't in scope inside its own body.
        await rebuildFlowIndex(ctx.driver);
        // An aggregate without GROUP BY gives one row even for an empty table, with both counts 0,
        // so the cast doesn't hide a null.
        return (await ctx.driver.getFirstAsync(
          `SELECT count(*) FILTER (WHERE flow_kind = 'reply') AS replyRows,
             count(*) FILTER (WHERE flow_kind = 'continuation') AS continuationRows
           FROM message_flow_index`,
        )) as FlowIndexCounts;
      });
    },
  };
}
