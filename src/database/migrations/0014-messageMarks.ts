/*
 * Adds a table of favorites and pins. The key allows one mark of each kind per message, and the
 * index lists a kind by time.
 */
import type { Migration } from "./migration";

export const migration0014: Migration = {
  version: 14,
  name: "message_marks",
  sql: `
    CREATE TABLE message_marks (
      message_id TEXT NOT NULL REFERENCES messages (id),
      kind TEXT NOT NULL CHECK (kind IN ('favorite', 'pin')),
      marked_at_ms INTEGER NOT NULL,
      PRIMARY KEY (message_id, kind)
    );
    CREATE INDEX idx_message_marks_kind_time ON message_marks (kind, marked_at_ms);
  `,
};
