/*
 * Answers questions about the reply and continuation links of one message: its ancestors, its
 * surroundings in the chain, and pages of the messages that link to it. Each read first checks
 * that the message can be reached, and only then walks the chain or fetches a page. The chain
 * reads ask for one step more than the caller wants, and that extra step tells whether the chain
 * goes on.
 */
import type { RepositoryContext } from "../context";
import { clamp, keysetSql } from "../paging";
import { IN_LIVE_CONVERSATION, messageWithRelationSelect } from "../records/messageSelect";
import type { RelationType } from "../records/types";
import { readChainSteps } from "./chainSteps";
import { readReachable, readRelatedPage } from "./relatedMessages";
import type {
  ContinuationChain,
  ContinuationLineage,
  ContinuationsPage,
  LineageNode,
  RelationPageOptions,
  ReplyFocusPage,
} from "./types";

const CHAIN_DEPTH = { usual: 50, most: 500 };
const LINEAGE_REACH = { usual: 10, most: 50 };

/**
 * The placeholders must stay in this order, target id first and keyset last, because
 * `readRelatedPage` binds them by position. In SQLite a CROSS JOIN keeps the left table as the
 * outer loop, so the query starts from the links and then looks up their messages.
 */
const sourcesPageSql = (type: RelationType) => `
  ${messageWithRelationSelect("", "message_relations link CROSS JOIN messages m ON m.id = link.source_message_id")}
  WHERE link.target_message_id = ? AND link.relation_type = '${type}' AND m.deleted_at_ms IS NULL
    AND ${keysetSql("newer")}`;

const REPLIES_SQL = sourcesPageSql("reply");
const CONTINUATIONS_SQL = sourcesPageSql("continuation");

/** How many of the steps, given nearest first, lie within reach. An id met twice is a loop and ends them. */
function withinReach(steps: readonly LineageNode[], reach: number, met: Set<string>) {
  let count = 0;
  for (const { messageId } of steps) {
    // Tested before the reach, so that a loop closing just past the limit isn't reported as more.
    if (met.has(messageId)) break;
    if (count === reach) return { count, hasMore: true };
    met.add(messageId);
    count += 1;
  }
  return { count, hasMore: false };
}

export type RelationRepository = ReturnType<typeof createRelationRepository>;

/** Every read answers null for a message that has no row or whose conversation is in the trash. */
export function createRelationRepository({ driver }: RepositoryContext) {
  async function reachableConversationOf(messageId: string): Promise<string | null> {
    const row = await driver.getFirstAsync<{ conversation_id: string }>(
      `SELECT m.conversation_id FROM messages m WHERE m.id = ? AND ${IN_LIVE_CONVERSATION}`,
      [messageId],
    );
    return row?.conversation_id ?? null;
  }

  return {
    async getContinuationChain(
      messageId: string,
      options: { maxDepth?: number } = {},
    ): Promise<ContinuationChain | null> {
      // The lower bound of 1 matters below: `slice(-0)` would return the whole list instead of
      // nothing.
      const maxDepth = clamp(options.maxDepth ?? CHAIN_DEPTH.usual, 1, CHAIN_DEPTH.most);
      // The walk starts from the bound id without looking it up, so an unknown id would still
      // yield a step. This check is what turns it into null.
      if ((await reachableConversationOf(messageId)) === null) return null;
      const steps = (await readChainSteps(driver, messageId, maxDepth + 1, 0)).filter(
        (step) => step.offset < 0,
      );
      // Steps run from the farthest to the nearest, so cutting from the end keeps the nearest
      // ancestors. With three ancestors and a `maxDepth` of 2, the oldest is dropped and
      // `truncated` is true.
      const ancestors = steps.slice(-maxDepth).map(({ offset: _, ...node }) => node);
      return { messageId, ancestors, truncated: steps.length > maxDepth };
    },

    async getContinuationLineage(
      messageId: string,
      options: { before?: number; after?: number } = {},
    ): Promise<ContinuationLineage | null> {
      const before = clamp(options.before ?? LINEAGE_REACH.usual, 0, LINEAGE_REACH.most);
      const after = clamp(options.after ?? LINEAGE_REACH.usual, 0, LINEAGE_REACH.most);
      const conversationId = await reachableConversationOf(messageId);
      if (conversationId === null) return null;
      const steps = await readChainSteps(driver, messageId, before + 1, after + 1);
      const own = steps.findIndex((step) => step.offset === 0);
      // Shared by both directions and seeded with the message itself. In a closed loop, a step
      // already taken on the earlier side is then not listed again on the later one.
      const met = new Set([messageId]);
      // `withinReach` wants the nearest step first, while the rows come oldest first. `slice`
      // makes a copy, so reversing it leaves `steps` in order for the final cut.
      const earlier = withinReach(steps.slice(0, own).reverse(), before, met);
      const later = withinReach(steps.slice(own + 1), after, met);
      return {
        messageId,
        conversationId,
        nodes: steps.slice(own - earlier.count, own + 1 + later.count),
        hasMoreBefore: earlier.hasMore,
        hasMoreAfter: later.hasMore,
      };
    },

    async getContinuations(
      messageId: string,
      options: RelationPageOptions = {},
    ): Promise<ContinuationsPage | null> {
      if ((await reachableConversationOf(messageId)) === null) return null;
      const { messages, nextCursor } = await readRelatedPage(driver, CONTINUATIONS_SQL, messageId, options);
      return { messageId, continuations: messages, nextCursor };
    },

    /** The replies of a deleted origin are still listed. */
    async getReplyFocus(
      originMessageId: string,
      options: RelationPageOptions = {},
    ): Promise<ReplyFocusPage | null> {
      // Reads the full message, not just its conversation id, because the answer needs the origin
      // itself and its reply count.
      const origin = await readReachable(driver, originMessageId);
      if (!origin) return null;
      const { messages, nextCursor } = await readRelatedPage(driver, REPLIES_SQL, originMessageId, options);
      // A deleted origin is withheld, but its conversation id and count are still taken from the
      // record that was read. `replyCount` comes from that record too, so it doesn't depend on the
      // page size.
      const originAvailable = origin.deletedAt === null;
      return {
        originMessageId,
        conversationId: origin.conversationId,
        origin: originAvailable ? origin : null,
        originAvailable,
        replyCount: origin.directReplyCount,
        replies: messages,
        nextCursor,
      };
    },
  };
}
