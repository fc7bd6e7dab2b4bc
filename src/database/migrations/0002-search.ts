/*
 * Creates the search tables and fills them from the titles and messages that the file already
 * holds.
 */
import { CREATE_FULL_TEXT_TABLE } from "../search/fullTextTable";
import { copyIntoFullText, projectMessages, projectTitles } from "../search/projection";
import type { Migration } from "./migration";

/**
 * The interpolated statements run after the tables exist. They are shared with `../search`, so a
 * change there also changes this step, which may rely only on the schema of version 2.
 */
export const migration0002: Migration = {
  version: 2,
  name: "search",
  sql: `
    CREATE TABLE search_documents (
      id TEXT PRIMARY KEY NOT NULL,
      entity_type TEXT NOT NULL,
      entity_id TEXT NOT NULL,
      message_id TEXT,
      conversation_id TEXT NOT NULL,
      text TEXT NOT NULL,
      updated_at_ms INTEGER NOT NULL
    );
    CREATE INDEX idx_search_documents_conversation ON search_documents (conversation_id);
    CREATE INDEX idx_search_documents_recency ON search_documents (updated_at_ms, id);

    ${CREATE_FULL_TEXT_TABLE};

    ${projectTitles()};
    ${projectMessages()};
    ${copyIntoFullText()};
  `,
};
