// A migration runs this too, so it may name only the columns that exist by then.
import type { SqlDriver } from "./driver";

const MAX_DEPTH = 100_000;

const isSource = (message: string, kind: string) =>
  `EXISTS (SELECT 1 FROM message_relations WHERE source_message_id = ${message} AND relation_type = '${kind}')`;

/** Walks down the trees of one kind, from the relations that start one, through the messages that pass it on. */
const indexTrees = (kind: string, startsTree: string, passesOn: string) => `
  WITH RECURSIVE walk (message_id, point_message_id, depth) AS (
    SELECT r.source_message_id, r.target_message_id, 1
    FROM message_relations r
    WHERE r.relation_type = '${kind}' AND (${startsTree})
    UNION ALL
    SELECT r.source_message_id, walk.point_message_id, walk.depth + 1
    FROM walk
    JOIN message_relations r ON r.target_message_id = walk.message_id AND r.relation_type = '${kind}'
    WHERE walk.depth < ${MAX_DEPTH} AND ${passesOn}
  )
  INSERT OR REPLACE INTO message_flow_index (message_id, flow_kind, point_message_id, depth, created_at_ms)
  SELECT walk.message_id, '${kind}', walk.point_message_id, walk.depth, m.created_at_ms
  FROM walk JOIN messages m ON m.id = walk.message_id`;

const TARGET = "r.target_message_id";

const REBUILD = `
  DELETE FROM message_flow_index;
  ${indexTrees("continuation", `NOT ${isSource(TARGET, "continuation")}`, "TRUE")};
  ${indexTrees(
    "reply",
    `NOT ${isSource(TARGET, "reply")} OR ${isSource(TARGET, "continuation")}`,
    `NOT ${isSource("walk.message_id", "continuation")}`,
  )};
`;

/**
 * Recomputes from the relations where each reply is attached and where each chain of continuations
 * starts. The caller provides the transaction.
 */
export function rebuildFlowIndex(driver: SqlDriver): Promise<void> {
  return driver.execAsync(REBUILD);
}
