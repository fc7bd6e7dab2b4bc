/*
 * Adds a log of renames, pins and favorites for each conversation. The index ends in the id, so
 * events of the same millisecond keep a fixed order. message_id has no foreign key, so an event
 * can outlast its message.
 */
import type { Migration } from "./migration";

export const migration0015: Migration = {
  version: 15,
  name: "conversation_events",
  sql: `
    CREATE TABLE conversation_events (
      id TEXT PRIMARY KEY NOT NULL,
      conversation_id TEXT NOT NULL REFERENCES conversations (id),
      kind TEXT NOT NULL CHECK (kind IN (
        'conversation_renamed', 'message_pinned', 'message_unpinned', 'message_favorited', 'message_unfavorited'
      )),
      created_at_ms INTEGER NOT NULL,
      message_id TEXT,
      title TEXT
    );
    CREATE INDEX idx_conversation_events_time ON conversation_events (conversation_id, created_at_ms, id);
  `,
};
