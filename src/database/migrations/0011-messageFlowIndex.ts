/*
 * Stores for each reply or continuation the message where its tree starts and its depth below that
 * point. Triggers keep the rows in step as relations come and go, and the backfill covers
 * relations older than the triggers.
 */
import { rebuildFlowIndex } from "../flowIndex";
import type { Migration } from "./migration";

/**
 * If B replies to A, B gets point A and depth 1; a reply C to B then takes over B's row and gets
 * point A and depth 2. If B is also a continuation, the join finds no parent and C gets point B
 * and depth 1. A trigger reads the parent's row only at the moment of the insert, so relations
 * have to arrive parent first. The inserts name no columns and depend on their order in the table.
 */
export const migration0011: Migration = {
  version: 11,
  name: "message_flow_index",
  sql: `
    CREATE TABLE message_flow_index (
      message_id TEXT NOT NULL,
      flow_kind TEXT NOT NULL CHECK (flow_kind IN ('reply', 'continuation')),
      point_message_id TEXT NOT NULL,
      depth INTEGER NOT NULL CHECK (depth >= 1),
      created_at_ms INTEGER NOT NULL,
      PRIMARY KEY (message_id, flow_kind)
    ) WITHOUT ROWID;
    CREATE INDEX idx_flow_point ON message_flow_index (point_message_id, flow_kind, created_at_ms, message_id);

    CREATE TRIGGER trg_flow_index_reply AFTER INSERT ON message_relations
    WHEN NEW.relation_type = 'reply'
    BEGIN
      INSERT OR REPLACE INTO message_flow_index
      SELECT m.id, 'reply', COALESCE(parent.point_message_id, NEW.target_message_id),
             COALESCE(parent.depth, 0) + 1, m.created_at_ms
      FROM messages m
      LEFT JOIN message_flow_index parent
        ON parent.message_id = NEW.target_message_id AND parent.flow_kind = 'reply'
        AND NOT EXISTS (
          SELECT 1 FROM message_relations
          WHERE source_message_id = NEW.target_message_id AND relation_type = 'continuation'
        )
      WHERE m.id = NEW.source_message_id;
    END;

    CREATE TRIGGER trg_flow_index_continuation AFTER INSERT ON message_relations
    WHEN NEW.relation_type = 'continuation'
    BEGIN
      INSERT OR REPLACE INTO message_flow_index
      SELECT m.id, 'continuation', COALESCE(parent.point_message_id, NEW.target_message_id),
             COALESCE(parent.depth, 0) + 1, m.created_at_ms
      FROM messages m
      LEFT JOIN message_flow_index parent
        ON parent.message_id = NEW.target_message_id AND parent.flow_kind = 'continuation'
      WHERE m.id = NEW.source_message_id;
    END;

    CREATE TRIGGER trg_flow_index_relation_removed AFTER DELETE ON message_relations
    WHEN OLD.relation_type IN ('reply', 'continuation')
    BEGIN
      DELETE FROM message_flow_index WHERE message_id = OLD.source_message_id AND flow_kind = OLD.relation_type;
    END;
  `,
  backfill: rebuildFlowIndex,
};
