/*
 * Adds an index of marks for search and a table of drafts tied to an origin message.
 */
import { rebuildSearchMarks } from "../search/markIndex";
import type { Migration } from "./migration";

/**
 * The key of `search_marks` serves lookups by mark, the extra index those by document. Its rows
 * come from `backfill`, not from the script.
 */
export const migration0009: Migration = {
  version: 9,
  name: "search_marks_focus_drafts",
  sql: `
    CREATE TABLE search_marks (
      mark TEXT NOT NULL,
      document_id TEXT NOT NULL,
      PRIMARY KEY (mark, document_id)
    ) WITHOUT ROWID;
    CREATE INDEX idx_search_marks_document ON search_marks (document_id);

    CREATE TABLE focus_drafts (
      conversation_id TEXT NOT NULL REFERENCES conversations (id),
      origin_message_id TEXT NOT NULL REFERENCES messages (id),
      text TEXT NOT NULL,
      created_at_ms INTEGER NOT NULL,
      updated_at_ms INTEGER NOT NULL,
      PRIMARY KEY (conversation_id, origin_message_id)
    );
  `,
  backfill: rebuildSearchMarks,
};
