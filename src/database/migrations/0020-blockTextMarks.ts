/*
 * Rebuilds the table of message marks to accept two more headings, quotes and code blocks.
 */
import type { Migration } from "./migration";
import { MARK_TYPES_V20, widenMessageTextMarks } from "./textMarkTables";

export const migration0020: Migration = {
  version: 20,
  name: "block_text_marks",
  sql: widenMessageTextMarks(20, MARK_TYPES_V20),
};
