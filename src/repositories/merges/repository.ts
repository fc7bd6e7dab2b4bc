/*
 * Answers what a combined message was made of, in three reads: the merge with its conversation,
 * the ordered list of source ids, and those sources that are still live. The ids set the length
 * and order of the answer, so a deleted source keeps its place and position.
 */
import type { RepositoryContext } from "../context";
import { queryMessages } from "../messages/extras";
import { MESSAGE_WITH_RELATION_SELECT } from "../records/messageSelect";
import { LIST, toList } from "../sqlList";
import type { MergeProvenance } from "./records";
import { readMergeSources } from "./rows";

const LIVE_MESSAGES = `${MESSAGE_WITH_RELATION_SELECT} WHERE m.id IN ${LIST} AND m.deleted_at_ms IS NULL`;

export function createMergeRepository({ driver }: RepositoryContext) {
  return {
    /** Null for a message that is no combined one, or whose conversation is in the trash. */
    async getMergeProvenance(destinationMessageId: string): Promise<MergeProvenance | null> {
      const merge = await driver.getFirstAsync<
        Omit<MergeProvenance, "active" | "sources"> & { active: number }
      >(
        `SELECT g.id AS mergeId, g.mode, m.id AS destinationMessageId, c.id AS conversationId,
           g.created_at_ms AS createdAt, m.deleted_at_ms IS NULL AS active
         FROM message_merges g
         JOIN messages m ON m.id = g.destination_message_id
         JOIN conversations c ON c.id = m.conversation_id AND c.deleted_at_ms IS NULL
         WHERE g.destination_message_id = ?`,
        [destinationMessageId],
      );
      if (!merge) return null;
      const sources = await readMergeSources(driver, merge.mergeId);
      // The select names no order, so its rows are matched to the sources by id and not by index.
      const live = await queryMessages(driver, LIVE_MESSAGES, [
        toList(sources.map((source) => source.messageId)),
      ]);
      return {
        ...merge,
        active: merge.active === 1,
        sources: sources.map((source) => {
          // A source that was deleted has no row here and ends up with available false and message
          // null.
          const message = live.find(({ id }) => id === source.messageId) ?? null;
          return { ...source, available: message !== null, message };
        }),
      };
    },
  };
}
