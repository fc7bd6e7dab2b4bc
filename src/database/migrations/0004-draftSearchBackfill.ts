/*
 * Projects the existing drafts, then copies only those documents whose id `search_fts` lacks, so
 * none is entered twice.
 */
import { copyIntoFullText, projectDrafts } from "../search/projection";
import type { Migration } from "./migration";

export const migration0004: Migration = {
  version: 4,
  name: "draft_search_backfill",
  sql: `
    ${projectDrafts()};
    ${copyIntoFullText("entity_type = 'draft_text' AND id NOT IN (SELECT document_id FROM search_fts)")};
  `,
};
