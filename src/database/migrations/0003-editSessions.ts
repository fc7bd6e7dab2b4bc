/*
 * Adds a table for edits in progress, at most one in each conversation.
 */
import type { Migration } from "./migration";

/**
 * The key starts with the conversation, so finding a session by its message needs the second
 * index.
 */
export const migration0003: Migration = {
  version: 3,
  name: "edit_sessions",
  sql: `
    CREATE TABLE edit_sessions (
      conversation_id TEXT PRIMARY KEY NOT NULL REFERENCES conversations (id),
      message_id TEXT NOT NULL REFERENCES messages (id),
      text TEXT NOT NULL,
      created_at_ms INTEGER NOT NULL,
      updated_at_ms INTEGER NOT NULL
    );
    CREATE INDEX idx_edit_sessions_message ON edit_sessions (message_id);
  `,
};
