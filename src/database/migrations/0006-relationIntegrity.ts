/*
 * Adds triggers that refuse relations which would break a chain or span two conversations.
 */
import type { Migration } from "./migration";

/**
 * The cycle check walks from the new source to everything that continues it. If B continues A,
 * then inserting "A continues B" starts at A, reaches B, which is the target, and aborts. Replies
 * are not checked for rings. Source, target and type cannot be updated, so changing a relation
 * means deleting it and inserting another.
 */
export const migration0006: Migration = {
  version: 6,
  name: "relation_integrity",
  sql: `
    CREATE TRIGGER trg_relations_no_continuation_cycle BEFORE INSERT ON message_relations
    WHEN NEW.relation_type = 'continuation'
    BEGIN
      SELECT RAISE(ABORT, 'continuation cycle') WHERE EXISTS (
        WITH RECURSIVE later (id, hops) AS (
          SELECT NEW.source_message_id, 0
          UNION ALL
          SELECT r.source_message_id, later.hops + 1
          FROM later
          JOIN message_relations r ON r.target_message_id = later.id AND r.relation_type = 'continuation'
          WHERE later.hops < 100000
        )
        SELECT 1 FROM later WHERE id = NEW.target_message_id
      );
    END;

    CREATE TRIGGER trg_relations_same_conversation BEFORE INSERT ON message_relations
    WHEN NEW.relation_type IN ('reply', 'continuation')
    BEGIN
      SELECT RAISE(ABORT, 'relation crosses conversations')
      WHERE (SELECT conversation_id FROM messages WHERE id = NEW.source_message_id)
         <> (SELECT conversation_id FROM messages WHERE id = NEW.target_message_id);
    END;

    CREATE TRIGGER trg_relations_immutable
    BEFORE UPDATE OF source_message_id, target_message_id, relation_type ON message_relations
    BEGIN
      SELECT RAISE(ABORT, 'message relations are immutable');
    END;
  `,
};
