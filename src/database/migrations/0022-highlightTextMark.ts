/*
 * Rebuilds the table of message marks so that its check also accepts 'highlight'.
 */
import type { Migration } from "./migration";
import { MARK_TYPES_V22, widenMessageTextMarks } from "./textMarkTables";

export const migration0022: Migration = {
  version: 22,
  name: "highlight_text_mark",
  sql: widenMessageTextMarks(22, MARK_TYPES_V22),
};
