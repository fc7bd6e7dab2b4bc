/*
 * Creates the table of text marks on messages, with the five types of version 17.
 */
import type { Migration } from "./migration";
import { createMessageTextMarks, MARK_TYPES_V17 } from "./textMarkTables";

export const migration0017: Migration = {
  version: 17,
  name: "message_text_marks",
  sql: createMessageTextMarks("message_text_marks", MARK_TYPES_V17),
};
