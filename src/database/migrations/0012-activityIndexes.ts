/*
 * Indexes messages by creation time, and by edit time for only those where it is set.
 */
import type { Migration } from "./migration";

export const migration0012: Migration = {
  version: 12,
  name: "activity_indexes",
  sql: `
    CREATE INDEX idx_messages_created_at ON messages (created_at_ms);
    CREATE INDEX idx_messages_edited_at ON messages (edited_at_ms) WHERE edited_at_ms IS NOT NULL;
  `,
};
