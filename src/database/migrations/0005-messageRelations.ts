/*
 * Adds directed links from a source message to a target message.
 */
import type { Migration } from "./migration";

/**
 * A source has at most one relation of each type, while a target may have many. With foreign keys
 * enforced, deleting a source removes its relations, but a target cannot be deleted while one
 * points at it.
 */
export const migration0005: Migration = {
  version: 5,
  name: "message_relations",
  sql: `
    CREATE TABLE message_relations (
      id TEXT PRIMARY KEY NOT NULL,
      source_message_id TEXT NOT NULL REFERENCES messages (id) ON DELETE CASCADE,
      target_message_id TEXT NOT NULL REFERENCES messages (id) ON DELETE RESTRICT,
      relation_type TEXT NOT NULL,
      metadata_json TEXT,
      created_at_ms INTEGER NOT NULL,
      CHECK (source_message_id <> target_message_id)
    );
    CREATE UNIQUE INDEX idx_rel_source ON message_relations (source_message_id, relation_type);
    CREATE INDEX idx_rel_target ON message_relations (target_message_id, relation_type);
  `,
};
