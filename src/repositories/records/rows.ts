/*
 * Holds, for conversations, messages, drafts and edit sessions, the columns to select, the shape
 * of the row and the mapper to a camel-case record. Times pass through unchanged as millisecond
 * numbers. Drafts and edit sessions share one mapper for their common columns and add their own
 * keys to its result. The column lists are plain strings that the type checker can't compare with
 * the row types, so a list, its interface and its mapper have to change together.
 */
import type { Conversation, Draft, DraftMode, EditSession, Message } from "./types";

export const CONVERSATION_COLUMNS = `id, title, pinned_at_ms, archived_at_ms, created_at_ms, updated_at_ms,
  last_activity_at_ms, deleted_at_ms, duplicated_at_ms`;

export interface ConversationRow {
  id: string;
  title: string | null;
  pinned_at_ms: number | null;
  archived_at_ms: number | null;
  created_at_ms: number;
  updated_at_ms: number;
  last_activity_at_ms: number;
  deleted_at_ms: number | null;
  duplicated_at_ms: number | null;
}

/**
 * A null `duplicated_at_ms` leaves the key out, while the other nullable times stay as null.
 */
export function toConversation(row: ConversationRow): Conversation {
  return {
    id: row.id,
    title: row.title,
    pinnedAt: row.pinned_at_ms,
    archivedAt: row.archived_at_ms,
    createdAt: row.created_at_ms,
    updatedAt: row.updated_at_ms,
    lastActivityAt: row.last_activity_at_ms,
    deletedAt: row.deleted_at_ms,
    ...(row.duplicated_at_ms !== null && { duplicatedAt: row.duplicated_at_ms }),
  };
}

/**
 * The names have no table alias, so a join with a second table that has an `id` or `text` column
 * would make them ambiguous.
 */
export const MESSAGE_COLUMNS =
  "id, conversation_id, author_id, text, created_at_ms, updated_at_ms, edited_at_ms, deleted_at_ms";

export interface MessageRow {
  id: string;
  conversation_id: string;
  author_id: string;
  text: string | null;
  created_at_ms: number;
  updated_at_ms: number;
  edited_at_ms: number | null;
  deleted_at_ms: number | null;
}

/**
 * Builds a new object on each call, and `toMessageWithRelation` adds its fields to that object.
 * Returning a shared or frozen one would break it.
 */
export function toMessage(row: MessageRow): Message {
  return {
    id: row.id,
    conversationId: row.conversation_id,
    authorId: row.author_id,
    text: row.text,
    createdAt: row.created_at_ms,
    updatedAt: row.updated_at_ms,
    editedAt: row.edited_at_ms,
    deletedAt: row.deleted_at_ms,
  };
}

export const DRAFT_COLUMNS =
  "conversation_id, mode, target_message_id, text, marks_json, created_at_ms, updated_at_ms";

/** What the three tables of unsent text have in common. */
export interface UnsentRow<Text = string> {
  conversation_id: string;
  text: Text;
  marks_json: string | null;
  created_at_ms: number;
  updated_at_ms: number;
}

/**
 * `Text` carries the row's own nullability through: a draft's text may be null, an edit session's
 * may not. Marks stay as JSON text here.
 */
export function toUnsent<Text>(row: UnsentRow<Text>) {
  return {
    conversationId: row.conversation_id,
    text: row.text,
    marksJson: row.marks_json,
    createdAt: row.created_at_ms,
    updatedAt: row.updated_at_ms,
  };
}

export interface DraftRow extends UnsentRow<string | null> {
  mode: DraftMode;
  target_message_id: string | null;
}

export function toDraft(row: DraftRow): Draft {
  return { ...toUnsent(row), mode: row.mode, targetMessageId: row.target_message_id };
}

export const EDIT_SESSION_COLUMNS =
  "conversation_id, message_id, text, marks_json, created_at_ms, updated_at_ms";

export interface EditSessionRow extends UnsentRow {
  message_id: string;
}

export function toEditSession(row: EditSessionRow): EditSession {
  return { ...toUnsent(row), messageId: row.message_id };
}
