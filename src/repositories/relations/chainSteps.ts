/*
 * Reads the run of continuation links around one message with a single query. The backward walk
 * follows each link to its target and numbers the steps -1, -2 and so on; the forward walk picks
 * one successor at a time and counts up from 1. The steps are sorted by place and left-joined to
 * their messages, so a step without a message row still holds its place. Live rows then become
 * messages, and their extras are loaded in one call.
 */
import type { SqlDriver } from "@/database";
import { loadMessageExtras, withExtras } from "../messages/extras";
import { messageWithRelationSelect } from "../records/messageSelect";
import { type MessageWithRelationRow, toMessageWithRelation } from "../records/messageWithRelation";
import type { LineageNode } from "./types";

// Both walks pass through deleted messages. At a fork, a live continuation goes before a deleted one.
const STEPS_SQL = `WITH RECURSIVE backward (place, id) AS (
    SELECT 0, ?1
    UNION ALL
    SELECT backward.place - 1, link.target_message_id FROM backward
    JOIN message_relations link ON link.source_message_id = backward.id AND link.relation_type = 'continuation'
    WHERE -backward.place < ?2
  ),
  forward (place, id) AS (
    SELECT 0, ?1
    UNION ALL
    SELECT forward.place + 1, (
      SELECT successor.id FROM message_relations link
      JOIN messages successor ON successor.id = link.source_message_id
      WHERE link.target_message_id = forward.id AND link.relation_type = 'continuation'
      ORDER BY successor.deleted_at_ms IS NOT NULL, successor.created_at_ms, successor.id LIMIT 1)
    FROM forward WHERE forward.id IS NOT NULL AND forward.place < ?3
  ),
  step AS (SELECT * FROM backward UNION ALL SELECT * FROM forward WHERE place > 0 AND id IS NOT NULL)
  ${messageWithRelationSelect(
    "step.place, step.id AS step_id, (m.id IS NOT NULL AND m.deleted_at_ms IS NULL) AS available, ",
    "step LEFT JOIN messages m ON m.id = step.id",
  )}
  ORDER BY step.place`;

/**
 * `step_id` comes from the walk, not from the joined message, so it is set even when the join
 * finds no row. The message columns are then null whatever their types say, so test `available`
 * before mapping a row.
 */
interface StepRow extends MessageWithRelationRow {
  place: number;
  step_id: string;
  available: number;
}

/** The message with at most so many steps of its chain on either side, in chain order. */
export async function readChainSteps(
  driver: SqlDriver,
  messageId: string,
  stepsBack: number,
  stepsForward: number,
): Promise<LineageNode[]> {
  // The order matches ?1, ?2 and ?3. Limits of 2 back and 1 forward give places -2 to 1 at most.
  // These limits also end a walk round a loop, in which case an id can come back at several
  // places.
  const rows = await driver.getAllAsync<StepRow>(STEPS_SQL, [messageId, stepsBack, stepsForward]);
  const messages = rows.map((row) => (row.available ? toMessageWithRelation(row) : null));
  const extras = await loadMessageExtras(driver, messages);
  // `messages` keeps a null for each unavailable row, so one index fits both lists. Filtering the
  // nulls out earlier would pair steps with the wrong messages.
  return rows.map((row, index) => {
    const message = messages[index];
    return {
      messageId: row.step_id,
      offset: row.place,
      available: row.available === 1,
      message: message ? withExtras(message, extras) : null,
    };
  });
}
