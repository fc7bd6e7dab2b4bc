/**
 * Builds the SQL of two triggers that refuse to part a message from those it is linked or merged
 * with. The caller passes the condition under which they fire: each change of conversation, or
 * only a move outside connected_move_scope. Each raises ABORT, which undoes the whole update.
 */
export const CONVERSATION_CHANGES = "NEW.conversation_id <> OLD.conversation_id";

export const MOVES_OUTSIDE_SCOPE = `${CONVERSATION_CHANGES}
  AND NOT EXISTS (SELECT 1 FROM connected_move_scope WHERE message_id = OLD.id)`;

/**
 * Finds a partner that isn't in the new conversation. The trigger asks twice with the ends
 * swapped, as the message may be source or target.
 */
const linkedElsewhere = (ownEnd: string, otherEnd: string) => `EXISTS (
  SELECT 1 FROM message_relations r JOIN messages other ON other.id = r.${otherEnd}
  WHERE r.${ownEnd} = OLD.id
    AND r.relation_type IN ('reply', 'continuation')
    AND other.id <> OLD.id
    AND other.conversation_id <> NEW.conversation_id
)`;

export const keepRelationsLocalTrigger = (when: string) => `
  CREATE TRIGGER trg_messages_move_keeps_relations_local BEFORE UPDATE OF conversation_id ON messages
  WHEN ${when}
  BEGIN
    SELECT RAISE(ABORT, 'move would make a relation cross conversations')
    WHERE ${linkedElsewhere("source_message_id", "target_message_id")}
       OR ${linkedElsewhere("target_message_id", "source_message_id")};
  END;
`;

/**
 * Stricter than for relations: any part in a merge blocks the move, wherever the other messages
 * are.
 */
export const keepMergesLocalTrigger = (when: string) => `
  CREATE TRIGGER trg_messages_move_keeps_merges_local BEFORE UPDATE OF conversation_id ON messages
  WHEN ${when}
  BEGIN
    SELECT RAISE(ABORT, 'move would split a merge across conversations')
    WHERE EXISTS (SELECT 1 FROM message_merges WHERE destination_message_id = OLD.id)
       OR EXISTS (SELECT 1 FROM message_merge_sources WHERE source_message_id = OLD.id);
  END;
`;
