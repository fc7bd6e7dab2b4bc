/*
 * Runs just the SQL that `keepRelationsLocalTrigger` builds for `CONVERSATION_CHANGES`, and
 * creates no table itself.
 */
import type { Migration } from "./migration";
import { CONVERSATION_CHANGES, keepRelationsLocalTrigger } from "./moveTriggers";

export const migration0007: Migration = {
  version: 7,
  name: "move_integrity",
  sql: keepRelationsLocalTrigger(CONVERSATION_CHANGES),
};
