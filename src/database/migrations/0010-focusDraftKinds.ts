/*
 * Lets one message have both a reply draft and a continuation draft.
 */
import type { Migration } from "./migration";

/**
 * SQLite cannot change a primary key in place, so the rows move to a new table that then takes the
 * old name. Existing drafts become replies. The insert goes by column position.
 */
export const migration0010: Migration = {
  version: 10,
  name: "focus_draft_kinds",
  sql: `
    CREATE TABLE focus_drafts_v10 (
      conversation_id TEXT NOT NULL REFERENCES conversations (id),
      focus_kind TEXT NOT NULL DEFAULT 'reply' CHECK (focus_kind IN ('reply', 'continue')),
      origin_message_id TEXT NOT NULL REFERENCES messages (id),
      text TEXT NOT NULL,
      created_at_ms INTEGER NOT NULL,
      updated_at_ms INTEGER NOT NULL,
      PRIMARY KEY (conversation_id, focus_kind, origin_message_id)
    );
    INSERT INTO focus_drafts_v10
      SELECT conversation_id, 'reply', origin_message_id, text, created_at_ms, updated_at_ms FROM focus_drafts;
    DROP TABLE focus_drafts;
    ALTER TABLE focus_drafts_v10 RENAME TO focus_drafts;
  `,
};
