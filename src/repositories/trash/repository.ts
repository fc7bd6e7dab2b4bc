/*
 * Reads what is in the trash and changes nothing. The SQL rows are turned into the records that
 * the trash view shows. The lists of expired ids and of own attachments use the same queries as
 * the erasure itself, so files that are deleted ahead of the rows are chosen by the same rules.
 */
import { DAY_MS, TRASH_RETENTION_DAYS, trashPurgeAt } from "@/domain";
import type { Asset } from "../assets/records";
import { toAsset } from "../assets/rows";
import type { RepositoryContext } from "../context";
import {
  CONVERSATION_PREVIEW_COLUMNS,
  CONVERSATION_PREVIEW_JOINS,
  type ConversationPreviewRow,
  toConversationRowVM,
} from "../conversations/conversationList";
import { queryMessages } from "../messages/extras";
import { BOUND_LIMIT, clamp } from "../paging";
import { MESSAGE_WITH_RELATION_SELECT } from "../records/messageSelect";
import type { MessageWithRelation } from "../records/types";
import { readDeletedBefore, readOwnAssets } from "./erase";
import type { PurgeInput, TrashedConversation } from "./records";

const DEFAULT_MESSAGES = 200;
/**
 * A higher limit is cut down to this, and one below 1 is raised to 1.
 */
const MAX_MESSAGES = 500;

/**
 * The id settles the order of conversations that were deleted in the same millisecond, so the list
 * stays stable between reads.
 */
const TRASHED_CONVERSATIONS = `
  SELECT ${CONVERSATION_PREVIEW_COLUMNS}, c.deleted_at_ms,
    (SELECT count(*) FROM messages WHERE conversation_id = c.id AND deleted_at_ms IS NULL) AS message_count
  FROM conversations c ${CONVERSATION_PREVIEW_JOINS}
  WHERE c.deleted_at_ms IS NOT NULL ORDER BY c.deleted_at_ms DESC, c.id DESC`;

/**
 * For a conversation that is live or unknown the subquery gives NULL, which equals nothing, so no
 * message matches. The newest come first here so that the limit cuts off the oldest.
 */
const TRASHED_MESSAGES = `${MESSAGE_WITH_RELATION_SELECT}
  WHERE m.conversation_id = (SELECT id FROM conversations WHERE id = ? AND deleted_at_ms IS NOT NULL)
    AND m.deleted_at_ms IS NULL
  ORDER BY m.created_at_ms DESC, m.id DESC ${BOUND_LIMIT}`;

interface TrashedRow extends ConversationPreviewRow {
  /**
   * Never null here, because the query takes only rows that have it set.
   */
  deleted_at_ms: number;
  message_count: number;
}

function toTrashedConversation(row: TrashedRow): TrashedConversation {
  const { id, title, archived, preview, previewKind, previewMedia } = toConversationRowVM(row);
  // The key previewMedia is left out altogether when there is none.
  return {
    id,
    title,
    deletedAt: row.deleted_at_ms,
    purgeAt: trashPurgeAt(row.deleted_at_ms),
    archived,
    preview,
    previewKind,
    ...(previewMedia && { previewMedia }),
    messageCount: row.message_count,
  };
}

export type TrashRepository = ReturnType<typeof createTrashRepository>;

export function createTrashRepository({ driver, clock }: RepositoryContext) {
  return {
    /** The most recently deleted first. */
    async listTrashedConversations(): Promise<TrashedConversation[]> {
      return (await driver.getAllAsync<TrashedRow>(TRASHED_CONVERSATIONS)).map(toTrashedConversation);
    },

    /** Some of those whose time in the trash has run out. */
    listExpiredIds: (): Promise<string[]> =>
      readDeletedBefore(driver, clock.now() - TRASH_RETENTION_DAYS * DAY_MS),

    /** The attachments that go with these conversations when they are erased. */
    async listOwnAssets({ conversationIds, inUseElsewhere }: PurgeInput): Promise<Asset[]> {
      // This only looks: unlike the erasure, it doesn't mark the attachments as collected.
      return (await readOwnAssets(driver, conversationIds, inUseElsewhere)).map(toAsset);
    },

    /** The newest live messages, oldest first; none unless the conversation is in the trash. */
    async listTrashedMessages(
      conversationId: string,
      limit = DEFAULT_MESSAGES,
    ): Promise<MessageWithRelation[]> {
      const params = [conversationId, clamp(limit, 1, MAX_MESSAGES)];
      // Turns the newest-first rows around for display. With "one", "two" and "three" and a limit
      // of 2, the query gives "three", "two" and the caller gets "two", "three".
      return (await queryMessages(driver, TRASHED_MESSAGES, params)).reverse();
    },
  };
}
