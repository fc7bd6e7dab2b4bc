/*
 * Gives conversations an avatar asset and a color, both nullable. The partial index holds only
 * conversations that have such an asset.
 */
import type { Migration } from "./migration";

export const migration0025: Migration = {
  version: 25,
  name: "conversation_avatar",
  sql: `
    ALTER TABLE conversations ADD COLUMN avatar_asset_id TEXT;
    ALTER TABLE conversations ADD COLUMN avatar_color TEXT;
    CREATE INDEX idx_conversations_avatar_asset
      ON conversations (avatar_asset_id) WHERE avatar_asset_id IS NOT NULL;
  `,
};
