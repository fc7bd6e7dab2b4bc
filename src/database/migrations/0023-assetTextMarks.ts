/*
 * Gives assets text marks of their own, with the columns and types that message marks have at
 * version 22. Two marks of one type can't start at the same place.
 */
import type { Migration } from "./migration";
import { MARK_TYPES_V22, textMarkColumns } from "./textMarkTables";

export const migration0023: Migration = {
  version: 23,
  name: "asset_text_marks",
  sql: `
    CREATE TABLE asset_text_marks (
      asset_id TEXT NOT NULL REFERENCES assets (id),
      ${textMarkColumns(MARK_TYPES_V22)},
      PRIMARY KEY (asset_id, mark_type, start_utf16)
    );
    CREATE INDEX idx_asset_text_marks_asset ON asset_text_marks (asset_id, start_utf16);
  `,
};
