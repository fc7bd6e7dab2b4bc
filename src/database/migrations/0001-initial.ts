/*
 * Lays down the tables for users, conversations, messages and drafts that the later migrations
 * build on.
 */
import type { Migration } from "./migration";

/**
 * `NOT NULL` is spelled out on the text keys because SQLite otherwise accepts NULL in them. Being
 * keyed by conversation, `drafts` holds at most one row for each, and its `target_message_id` has
 * no foreign key, so the database does not check that the message exists. The message index ends
 * in `id`, which gives messages of the same millisecond a fixed order. There is no `IF NOT
 * EXISTS`: a second run fails at the first table.
 */
export const migration0001: Migration = {
  version: 1,
  name: "initial",
  sql: `
    CREATE TABLE users (
      id TEXT PRIMARY KEY NOT NULL,
      display_name TEXT,
      created_at_ms INTEGER NOT NULL,
      updated_at_ms INTEGER NOT NULL
    );

    CREATE TABLE local_state (
      key TEXT PRIMARY KEY NOT NULL,
      value TEXT NOT NULL
    );

    CREATE TABLE conversations (
      id TEXT PRIMARY KEY NOT NULL,
      title TEXT,
      pinned_at_ms INTEGER,
      archived_at_ms INTEGER,
      created_at_ms INTEGER NOT NULL,
      updated_at_ms INTEGER NOT NULL,
      last_activity_at_ms INTEGER NOT NULL,
      deleted_at_ms INTEGER
    );
    CREATE INDEX idx_conversations_home
      ON conversations (deleted_at_ms, archived_at_ms, pinned_at_ms, last_activity_at_ms);

    CREATE TABLE conversation_members (
      conversation_id TEXT NOT NULL REFERENCES conversations (id),
      user_id TEXT NOT NULL REFERENCES users (id),
      role TEXT NOT NULL DEFAULT 'owner',
      joined_at_ms INTEGER NOT NULL,
      PRIMARY KEY (conversation_id, user_id)
    );

    CREATE TABLE messages (
      id TEXT PRIMARY KEY NOT NULL,
      conversation_id TEXT NOT NULL REFERENCES conversations (id),
      author_id TEXT NOT NULL REFERENCES users (id),
      text TEXT,
      created_at_ms INTEGER NOT NULL,
      updated_at_ms INTEGER NOT NULL,
      edited_at_ms INTEGER,
      deleted_at_ms INTEGER
    );
    CREATE INDEX idx_messages_conversation_time ON messages (conversation_id, created_at_ms, id);

    CREATE TABLE drafts (
      conversation_id TEXT PRIMARY KEY NOT NULL REFERENCES conversations (id),
      mode TEXT NOT NULL DEFAULT 'compose',
      target_message_id TEXT,
      text TEXT,
      marks_json TEXT,
      created_at_ms INTEGER NOT NULL,
      updated_at_ms INTEGER NOT NULL
    );
  `,
};
