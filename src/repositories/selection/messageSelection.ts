/*
 * Reads a selection of messages once and judges it for merging or deleting without touching the
 * database again. readMessageSelection takes the rows whatever their conversation or state,
 * because the evaluators need the unsuitable ones to say why they refuse. The evaluators return a
 * refusal instead of throwing, so a command can turn it into an error while an advisory read
 * passes it on. The order of their checks decides which reason is given when several apply.
 */
import type { SqlDriver } from "@/database";
import {
  MERGE_MAX_SOURCES,
  MERGE_MIN_SOURCES,
  MESSAGE_SELECTION_MAX,
  type SelectionInvalidReason,
} from "@/domain";
import { activeMergeIdOf } from "../records/messageSelect";
import { LIST, toList } from "../sqlList";
import { type ConversationState, readConversationState } from "./conversationStates";
import type { MergeRefusalReason, MessageInvalidReason, MessageRefusal } from "./records";

/**
 * The field names must match the column aliases in SELECTED_MESSAGES, since the type argument of
 * the query isn't checked against the SQL.
 */
interface SelectedMessage {
  id: string;
  conversationId: string;
  deletedAt: number | null;
  createdAt: number;
  activeMergeId: string | null;
}

export interface MessageSelectionRows {
  /**
   * When exists is false, the other two flags are false as well and say nothing about a real
   * conversation.
   */
  conversation: ConversationState & { exists: boolean };
  /** The ids without repeats, in order of first occurrence. */
  requested: string[];
  /** Every later occurrence of an id. */
  duplicates: string[];
  /** The requested messages that exist, in whatever conversation, in time order. */
  rows: SelectedMessage[];
  /**
   * Holds the same objects as rows; a requested id without a message is absent.
   */
  byId: Map<string, SelectedMessage>;
}

type Evaluation<Accepted, Reason> = ({ ok: true } & Accepted) | ({ ok: false } & MessageRefusal<Reason>);

/**
 * The const type parameter keeps the reason as its literal type, so it fits the reason unions
 * without a cast.
 */
const refuse = <const Reason>(reason: Reason, messageId: string | null = null) =>
  ({ ok: false, reason, messageId }) as const;

/**
 * The id breaks ties between messages created in the same millisecond, which keeps the order
 * stable from read to read.
 */
const SELECTED_MESSAGES = `
  SELECT m.id, m.conversation_id AS conversationId, m.deleted_at_ms AS deletedAt,
    m.created_at_ms AS createdAt, ${activeMergeIdOf("m.id")} AS activeMergeId
  FROM messages m WHERE m.id IN ${LIST} ORDER BY m.created_at_ms, m.id`;

export async function readMessageSelection(
  driver: SqlDriver,
  conversationId: string,
  ids: readonly string[],
): Promise<MessageSelectionRows> {
  const seen = new Set<string>();
  const duplicates: string[] = [];
  // For [a, b, a, a] this leaves a and b in seen and [a, a] in duplicates. A Set iterates in
  // insertion order, which gives requested its order.
  for (const id of ids) {
    if (seen.has(id)) duplicates.push(id);
    seen.add(id);
  }
  const requested = [...seen];
  const state = await readConversationState(driver, conversationId);
  const rows = await driver.getAllAsync<SelectedMessage>(SELECTED_MESSAGES, [toList(requested)]);
  // Spreading a null state adds nothing, so the defaults stand for a missing conversation; a found
  // state overwrites them.
  return {
    conversation: { exists: state !== null, deleted: false, archived: false, ...state },
    requested,
    duplicates,
    rows,
    byId: new Map(rows.map((row) => [row.id, row])),
  };
}

/**
 * The conversation is compared before the deletion, so a deleted message from elsewhere is
 * "other_conversation" here, whereas evaluateMerge calls it "deleted".
 */
export function invalidReasonOf(
  selection: MessageSelectionRows,
  conversationId: string,
  id: string,
): MessageInvalidReason | null {
  const row = selection.byId.get(id);
  if (!row) return "not_found";
  if (row.conversationId !== conversationId) return "other_conversation";
  return row.deletedAt === null ? null : "deleted";
}

/** Repeats count: a list with one is refused for it later, not for its length. */
export function mergeCountRefusal(ids: readonly string[]): "too_few" | "too_many" | null {
  if (ids.length < MERGE_MIN_SOURCES) return "too_few";
  return ids.length > MERGE_MAX_SOURCES ? "too_many" : null;
}

/** Whether the messages can be combined, and if so their ids in time order. */
export function evaluateMerge(
  { conversation, requested, duplicates, rows, byId }: MessageSelectionRows,
  conversationId: string,
  ids: readonly string[],
): Evaluation<{ ordered: string[] }, MergeRefusalReason> {
  // Must precede the count check, which would call an empty list "too_few".
  if (ids.length === 0) return refuse("empty");
  const wrongCount = mergeCountRefusal(ids);
  if (wrongCount) return refuse(wrongCount);
  if (duplicates.length > 0) return refuse("duplicate", duplicates[0]);
  if (!conversation.exists || conversation.deleted || conversation.archived) {
    return refuse("conversation_unavailable");
  }
  // Walks the ids in the caller's order, so the refusal names the first unsuitable one as
  // selected, not the oldest.
  for (const id of requested) {
    const row = byId.get(id);
    if (!row) return refuse("not_found", id);
    if (row.deletedAt !== null) return refuse("deleted", id);
    if (row.conversationId !== conversationId) return refuse("other_conversation", id);
    if (row.activeMergeId !== null) return refuse("already_merged", id);
  }
  // The loop has shown that each requested id has a row, so rows is the complete selection: [b, a]
  // comes out as [a, b] if a is older.
  return { ok: true, ordered: rows.map((row) => row.id) };
}

/** Whether the messages can be deleted, and if so which of them still have to be, in time order. */
export function evaluateDelete(
  { conversation, requested, rows, byId }: MessageSelectionRows,
  conversationId: string,
): Evaluation<{ live: string[]; alreadyDeleted: string[] }, SelectionInvalidReason> {
  if (requested.length === 0) return refuse("empty");
  if (requested.length > MESSAGE_SELECTION_MAX) return refuse("too_many");
  // Unlike merging, deleting is allowed in an archived conversation.
  if (!conversation.exists || conversation.deleted) return refuse("conversation_unavailable");
  // An id without a row yields undefined, which differs from the conversation id too, so unknown
  // and foreign messages are refused by the same test.
  const outsider = requested.find((id) => byId.get(id)?.conversationId !== conversationId);
  if (outsider !== undefined) return refuse("invalid_selection", outsider);
  // The live list may be empty: a selection of nothing but deleted messages is still accepted.
  return {
    ok: true,
    live: rows.filter((row) => row.deletedAt === null).map((row) => row.id),
    alreadyDeleted: rows.filter((row) => row.deletedAt !== null).map((row) => row.id),
  };
}
