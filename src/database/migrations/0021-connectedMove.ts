import type { Migration } from "./migration";
import { keepMergesLocalTrigger, keepRelationsLocalTrigger, MOVES_OUTSIDE_SCOPE } from "./moveTriggers";

/** A group moves one message at a time, so the guards let the messages of a running move pass. */
export const migration0021: Migration = {
  version: 21,
  name: "connected_move",
  sql: `
    CREATE TABLE connected_move_scope (message_id TEXT PRIMARY KEY NOT NULL) WITHOUT ROWID;

    DROP TRIGGER trg_messages_move_keeps_relations_local;
    ${keepRelationsLocalTrigger(MOVES_OUTSIDE_SCOPE)}

    DROP TRIGGER trg_messages_move_keeps_merges_local;
    ${keepMergesLocalTrigger(MOVES_OUTSIDE_SCOPE)}
  `,
};
