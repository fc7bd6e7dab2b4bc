/*
 * Stores, changes, deletes and pages through messages. Each write runs in a transaction that also
 * keeps the search index in step and emits an event, so row and index change together. Reads share
 * one select and go through queryMessages, which adds marks and attachments; salvageMessages
 * avoids that path and reads plain rows, because it must work when other tables are broken.
 */
import { removeSearchDocument, type SqlDriver, upsertSearchDocument } from "@/database";
import { assertInstant, MessageNotFoundError, type TextMark } from "@/domain";
import { readMessageAssets } from "../assets/attachments";
import type { Asset } from "../assets/records";
import { type RepositoryContext, withTransaction } from "../context";
import { announceToQuoting } from "../conversations/eventLog";
import { carryMentionsAcrossEdit } from "../decoration/mentions";
import { ConversationNotFoundError } from "../errors";
import { cursorParams, keysetSql, type PageDirection } from "../paging";
import { IN_LIVE_CONVERSATION, MESSAGE_WITH_RELATION_SELECT, NOT_COLLAPSED } from "../records/messageSelect";
import { MESSAGE_COLUMNS } from "../records/rows";
import type { DayRange, MessageCursor, MessageWithRelation } from "../records/types";
import { queryMessages } from "./extras";
import { readDayPresence, readMessageForDay } from "./messageDays";
import { readMessageTextMarks } from "./textMarks";
import { noteActivity, timeAtEnd } from "./timeAtEnd";
import type { CreateMessageInput, MessageWindow } from "./types";

const DEFAULT_WINDOW_RADIUS = 25;

const BY_ID_SQL = `${MESSAGE_WITH_RELATION_SELECT} WHERE m.id = ?`;
const LIVE_BY_ID_SQL = `${BY_ID_SQL} AND m.deleted_at_ms IS NULL AND ${IN_LIVE_CONVERSATION}`;
/**
 * Placeholders are filled by position: first the conversation, then what the keyset condition
 * takes, then the limit.
 */
const VISIBLE_SQL = `${MESSAGE_WITH_RELATION_SELECT}
  WHERE m.conversation_id = ? AND m.deleted_at_ms IS NULL AND ${NOT_COLLAPSED}`;
const PAGE_SQL = {
  older: `${VISIBLE_SQL} AND ${keysetSql("older")}`,
  newer: `${VISIBLE_SQL} AND ${keysetSql("newer")}`,
};

/**
 * Both writes to an existing message begin here, so a message that is missing or already deleted
 * throws before anything is changed.
 */
async function requireUndeleted(driver: SqlDriver, messageId: string) {
  const row = await driver.getFirstAsync<{ conversationId: string; text: string | null }>(
    "SELECT conversation_id AS conversationId, text FROM messages WHERE id = ? AND deleted_at_ms IS NULL",
    [messageId],
  );
  if (!row) throw new MessageNotFoundError(messageId);
  return row;
}

/**
 * Creating and editing both index under the message's own id, the key softDeleteMessage later
 * removes the entry by.
 */
function indexText(
  driver: SqlDriver,
  conversationId: string,
  messageId: string,
  text: string,
  updatedAt: number,
) {
  return upsertSearchDocument(driver, {
    entityType: "message_text",
    entityId: messageId,
    messageId,
    conversationId,
    text,
    updatedAt,
  });
}

export interface SalvagedMessage {
  text: string | null;
  createdAt: number;
  marks?: TextMark[];
  assets?: Asset[];
}

export type MessageRepository = ReturnType<typeof createMessageRepository>;

/** Every page holds visible messages only (not deleted, not hidden in a merge), oldest first. */
export function createMessageRepository(ctx: RepositoryContext) {
  async function page(
    conversationId: string,
    cursor: MessageCursor | null,
    direction: PageDirection,
    limit: number,
  ) {
    const params = [conversationId, ...cursorParams(cursor, direction), limit];
    const messages = await queryMessages(ctx.driver, PAGE_SQL[direction], params);
    // Older pages are read from the cursor backwards, newest first, and are turned round so that
    // both directions answer oldest first.
    return direction === "older" ? messages.reverse() : messages;
  }

  return {
    /**
     * Stores the text as it is, at the end unless a time is given. Refuses a conversation that is missing,
     * archived or in the trash.
     */
    async createMessage(input: CreateMessageInput): Promise<MessageWithRelation> {
      const { id = ctx.ids.create(), conversationId, authorId, text } = input;
      const createdAt = await withTransaction(ctx, async (ctx) => {
        // Asked inside the transaction, so the time at the end is worked out together with the
        // insert that uses it.
        const createdAt = input.createdAt ?? (await timeAtEnd(ctx, conversationId));
        assertInstant(createdAt);
        // Nothing has been inserted yet when this throws.
        if (!(await noteActivity(ctx, conversationId, createdAt)))
          throw new ConversationNotFoundError(conversationId);
        await ctx.driver.runAsync(
          `INSERT INTO messages (${MESSAGE_COLUMNS}) VALUES (?, ?, ?, ?, ?, ?, NULL, NULL)`,
          [id, conversationId, authorId, text, createdAt, createdAt],
        );
        await indexText(ctx.driver, conversationId, id, text, createdAt);
        ctx.emit({ type: "message.created", conversationId, messageId: id });
        return createdAt;
      });
      // Built without another read: a message just created can have no replies, merge or edits, so
      // those fields have fixed values. updatedAt equals createdAt, as in the row.
      return {
        id,
        conversationId,
        authorId,
        text,
        createdAt,
        updatedAt: createdAt,
        editedAt: null,
        deletedAt: null,
        relation: null,
        directReplyCount: 0,
        continuation: null,
        continuationCount: 0,
        merge: null,
        mergedInto: null,
        replyAttachment: null,
        backbone: null,
      };
    },

    /** Finds deleted messages too. */
    async getMessage(id: string): Promise<MessageWithRelation | null> {
      const [message] = await queryMessages(ctx.driver, BY_ID_SQL, [id]);
      return message ?? null;
    },

    getLatestMessages: (conversationId: string, limit: number) => page(conversationId, null, "older", limit),

    getMessagesBefore: (conversationId: string, cursor: MessageCursor, limit: number) =>
      page(conversationId, cursor, "older", limit),

    getMessagesAfter: (conversationId: string, cursor: MessageCursor, limit: number) =>
      page(conversationId, cursor, "newer", limit),

    /**
     * For a damaged file: what is left of each message, oldest first. Each part is read by itself, so that only what is
     * destroyed is missing. Originals that a merge hides are there too. Fails when nothing is left.
     */
    async salvageMessages(conversationId: string): Promise<SalvagedMessage[]> {
      const { driver } = ctx;
      // Either index may be damaged too, and then names only some rows or none. Each row says itself where it belongs.
      const lists = await Promise.allSettled([
        driver.getAllAsync<{ rowid: number }>(
          "SELECT rowid FROM messages WHERE conversation_id = ? ORDER BY created_at_ms, id",
          [conversationId],
        ),
        driver.getAllAsync<{ rowid: number }>("SELECT rowid FROM messages ORDER BY created_at_ms"),
      ]);
      const places = lists.flatMap((list) => (list.status === "fulfilled" ? list.value : []));
      const salvaged: SalvagedMessage[] = [];
      // Most rows may be named by both lists; the set keeps each rowid once, so no message is
      // salvaged twice.
      for (const rowid of new Set(places.map((place) => place.rowid))) {
        // Fetching row by row confines a failure to the message it hits. The condition on the
        // conversation is needed here, since the second list also names rows of others.
        const message = await driver
          .getFirstAsync<SalvagedMessage & { id: string }>(
            `SELECT id, text, created_at_ms AS createdAt FROM messages
             WHERE rowid = ? AND conversation_id = ? AND deleted_at_ms IS NULL`,
            [rowid, conversationId],
          )
          .catch(() => null);
        if (!message) continue;
        // An empty map stands in when marks or attachments can't be read, and the message's text
        // is still kept.
        const none = () => new Map();
        const marks = await readMessageTextMarks(driver, [message.id]).catch(none);
        const assets = await readMessageAssets(driver, [message.id]).catch(none);
        salvaged.push({ ...message, marks: marks.get(message.id), assets: assets.get(message.id) });
      }
      if (salvaged.length === 0) throw new Error("no message is left");
      // Rows that only the second list named were appended after the first list's, so the whole is
      // sorted by time again.
      return salvaged.sort((a, b) => a.createdAt - b.createdAt);
    },

    /** The target is in the window even when a merge hides it. */
    async getWindowAroundMessage(
      messageId: string,
      radius = DEFAULT_WINDOW_RADIUS,
      options: { conversationId?: string } = {},
    ): Promise<MessageWindow | null> {
      const [target] = await queryMessages(ctx.driver, LIVE_BY_ID_SQL, [messageId]);
      // Without a conversationId the target is compared with its own conversation and passes; a
      // different one gives null, the same answer as for a missing target.
      if (!target || (options.conversationId ?? target.conversationId) !== target.conversationId) return null;
      // The target serves as the cursor for both sides. Either page may be shorter than the radius
      // near an end, which is why its index is the number of older messages found: with one before
      // it, 1.
      const [older, newer] = await Promise.all([
        page(target.conversationId, target, "older", radius),
        page(target.conversationId, target, "newer", radius),
      ]);
      return { messages: [...older, target, ...newer], targetIndex: older.length };
    },

    /** The mentions move with the text; the marks are the caller's to replace. */
    async updateMessageText(messageId: string, text: string): Promise<void> {
      const now = ctx.clock.now();
      await withTransaction(ctx, async (ctx) => {
        // The previous text has to be read before the update overwrites it, as the mentions are
        // moved by comparing old and new.
        const { conversationId, text: previous } = await requireUndeleted(ctx.driver, messageId);
        await ctx.driver.runAsync(
          "UPDATE messages SET text = ?2, edited_at_ms = ?3, updated_at_ms = ?3 WHERE id = ?1",
          [messageId, text, now],
        );
        await carryMentionsAcrossEdit(ctx.driver, messageId, previous ?? "", text);
        await indexText(ctx.driver, conversationId, messageId, text, now);
        ctx.emit({ type: "message.updated", conversationId, messageId });
      });
    },

    async softDeleteMessage(messageId: string): Promise<void> {
      const now = ctx.clock.now();
      await withTransaction(ctx, async (ctx) => {
        const { conversationId } = await requireUndeleted(ctx.driver, messageId);
        await ctx.driver.runAsync(
          "UPDATE messages SET deleted_at_ms = ?2, updated_at_ms = ?2 WHERE id = ?1",
          [messageId, now],
        );
        // The row stays, marked as deleted, but its text must no longer be found by search.
        await removeSearchDocument(ctx.driver, "message_text", messageId);
        ctx.emit({ type: "message.deleted", conversationId, messageId });
        // Messages that quote this one show an excerpt of it, which their records lose once it is
        // deleted.
        await announceToQuoting(ctx, [messageId]);
      });
    },

    getMessageDayPresence: (conversationId: string, days: readonly DayRange[]) =>
      readDayPresence(ctx.driver, conversationId, days),

    findMessageForDay: (conversationId: string, day: DayRange) =>
      readMessageForDay(ctx.driver, conversationId, day),
  };
}

/** The message, deleted or not; fails when it has no row. */
export async function readRequired(
  messages: MessageRepository,
  messageId: string,
): Promise<MessageWithRelation> {
  const message = await messages.getMessage(messageId);
  if (!message) throw new MessageNotFoundError(messageId);
  return message;
}
