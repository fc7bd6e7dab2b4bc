/*
 * Builds a snapshot from parsed conversation files, with the local user as the only user and as
 * owner of each conversation. Duplicates are settled first, conversations before messages, and the
 * rows are then made from what is left.
 */
import { LATEST_SCHEMA_VERSION } from "../migrations/latestVersion";
import {
  PORTABLE_TABLES,
  type PortableSnapshot,
  SNAPSHOT_FORMAT,
  SNAPSHOT_FORMAT_VERSION,
} from "../snapshot/document";
import type { ParsedConversation, ParsedMessage } from "./parse";

/**
 * Starts from the conversation's own time, so one without messages still has a result.
 */
const latest = ({ updatedAtMs, messages }: ParsedConversation, timeOf: (message: ParsedMessage) => number) =>
  messages.reduce((time, message) => Math.max(time, timeOf(message)), updatedAtMs);

/** Of the items with one id, the one that changed last; of equally new ones, the first. */
function newestOfEach<Item extends { id: string }>(
  items: readonly Item[],
  changedAt: (item: Item) => number,
) {
  // Setting a known id again replaces the item but keeps its place in the Map, so the order is
  // that of first appearance.
  const newest = new Map<string, Item>();
  for (const item of items) {
    const known = newest.get(item.id);
    if (!known || changedAt(item) > changedAt(known)) newest.set(item.id, item);
  }
  return [...newest.values()];
}

/**
 * A notebook of the text alone. A save that was cut short, or a program that syncs the folder, can leave a
 * renamed conversation or a moved message in two files.
 */
export function snapshotFromConversations(
  parsed: readonly ParsedConversation[],
  localUserId: string,
  nowMs: number,
): PortableSnapshot {
  // A whole file wins or loses here. Messages are gathered only from the winners, so one that
  // stands only in an older copy of its conversation doesn't come back.
  const conversations = newestOfEach(parsed, (file) => latest(file, (message) => message.updatedAtMs));
  const messages = newestOfEach(
    conversations.flatMap(({ id, messages }) =>
      messages.map((message) => ({ ...message, conversationId: id })),
    ),
    (message) => message.updatedAtMs,
  );

  const tables = {} as PortableSnapshot["tables"];
  // Each table needs a list, also those that get no rows below.
  for (const table of PORTABLE_TABLES) tables[table] = [];
  tables.users = [{ id: localUserId, display_name: null, created_at_ms: nowMs, updated_at_ms: nowMs }];
  // An edit counts as activity, but a message's updatedAtMs doesn't. A message never edited counts
  // as 0 there, so its creation time decides.
  tables.conversations = conversations.map((file) => ({
    id: file.id,
    title: file.title || null,
    pinned_at_ms: null,
    archived_at_ms: null,
    created_at_ms: file.createdAtMs,
    updated_at_ms: file.updatedAtMs,
    last_activity_at_ms: latest(file, (message) => Math.max(message.createdAtMs, message.editedAtMs ?? 0)),
    deleted_at_ms: null,
  }));
  tables.conversation_members = conversations.map((file) => ({
    conversation_id: file.id,
    user_id: localUserId,
    role: "owner",
    joined_at_ms: file.createdAtMs,
  }));
  // The author is the local user whatever the file says, since no other user row exists here.
  tables.messages = messages.map((message) => ({
    id: message.id,
    conversation_id: message.conversationId,
    author_id: localUserId,
    text: message.text,
    created_at_ms: message.createdAtMs,
    updated_at_ms: message.updatedAtMs,
    edited_at_ms: message.editedAtMs,
    deleted_at_ms: null,
  }));
  return {
    format: SNAPSHOT_FORMAT,
    formatVersion: SNAPSHOT_FORMAT_VERSION,
    schemaVersion: LATEST_SCHEMA_VERSION,
    createdAtMs: nowMs,
    localUserId,
    tables,
  };
}
