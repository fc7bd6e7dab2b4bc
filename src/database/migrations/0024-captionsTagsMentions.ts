/*
 * Adds captions to the assets of a message, backgrounds to conversations, tags, and mentions of
 * other messages within a text. background_asset_id and target_message_id have no foreign key, so
 * the database doesn't hold them to existing rows. Tag names may repeat; only the id tells tags
 * apart.
 */
import type { Migration } from "./migration";

export const migration0024: Migration = {
  version: 24,
  name: "captions_tags_mentions",
  sql: `
    ALTER TABLE message_assets ADD COLUMN caption TEXT;
    ALTER TABLE conversations ADD COLUMN background_asset_id TEXT;

    CREATE TABLE tags (
      id TEXT PRIMARY KEY NOT NULL,
      name TEXT NOT NULL,
      color TEXT NOT NULL,
      created_at_ms INTEGER NOT NULL
    );

    CREATE TABLE conversation_tags (
      conversation_id TEXT NOT NULL REFERENCES conversations (id),
      tag_id TEXT NOT NULL REFERENCES tags (id),
      PRIMARY KEY (conversation_id, tag_id)
    );

    CREATE TABLE message_mentions (
      message_id TEXT NOT NULL REFERENCES messages (id),
      start_utf16 INTEGER NOT NULL,
      end_utf16 INTEGER NOT NULL,
      target_message_id TEXT NOT NULL,
      label TEXT NOT NULL,
      PRIMARY KEY (message_id, start_utf16)
    );
  `,
};
