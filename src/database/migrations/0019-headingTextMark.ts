/*
 * Rebuilds the table of message marks so that its check also accepts 'heading'.
 */
import type { Migration } from "./migration";
import { MARK_TYPES_V19, widenMessageTextMarks } from "./textMarkTables";

export const migration0019: Migration = {
  version: 19,
  name: "heading_text_mark",
  sql: widenMessageTextMarks(19, MARK_TYPES_V19),
};
