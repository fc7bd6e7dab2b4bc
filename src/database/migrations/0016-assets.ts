/*
 * Adds stored files and their links to messages. A storage key belongs to one asset only, and a
 * message holds an asset once and a position once, so two assets can't swap positions without a
 * free one in between. The index on asset_id finds the messages of an asset, which the primary
 * key, led by message_id, can't do well.
 */
import type { Migration } from "./migration";

export const migration0016: Migration = {
  version: 16,
  name: "assets",
  sql: `
    CREATE TABLE assets (
      id TEXT PRIMARY KEY NOT NULL,
      kind TEXT NOT NULL CHECK (kind IN ('image', 'gif', 'video', 'file')),
      mime_type TEXT NOT NULL,
      display_name TEXT NOT NULL,
      size_bytes INTEGER NOT NULL CHECK (size_bytes >= 0),
      width INTEGER,
      height INTEGER,
      duration_ms INTEGER,
      storage_key TEXT NOT NULL UNIQUE,
      created_at_ms INTEGER NOT NULL,
      collected_at_ms INTEGER
    );
    CREATE INDEX idx_assets_orphan_scan ON assets (collected_at_ms, created_at_ms);

    CREATE TABLE message_assets (
      message_id TEXT NOT NULL REFERENCES messages (id),
      asset_id TEXT NOT NULL REFERENCES assets (id),
      position INTEGER NOT NULL CHECK (position >= 0),
      PRIMARY KEY (message_id, asset_id),
      UNIQUE (message_id, position)
    );
    CREATE INDEX idx_message_assets_asset ON message_assets (asset_id);
  `,
};
