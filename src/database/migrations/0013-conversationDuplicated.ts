/*
 * Gives conversations a nullable duplication time; rows already there hold NULL.
 */
import type { Migration } from "./migration";

export const migration0013: Migration = {
  version: 13,
  name: "conversation_duplicated",
  sql: "ALTER TABLE conversations ADD COLUMN duplicated_at_ms INTEGER;",
};
