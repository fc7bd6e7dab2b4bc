/*
 * Summarises many continuation chains with a single recursive SQL statement. The walk starts at
 * each given message and steps back through the links, then one row per chain joins the flow
 * index, whose root and depth win over what the walk found. Deleted messages keep their place in
 * the chain: they add to the step count but not to the available count, and a deleted root keeps
 * its id and loses its excerpt.
 */
import type { SqlDriver } from "@/database";
import { mediaPreviewSql, parseMediaPreview } from "../records/mediaPreview";
import { excerptSql } from "../records/messageSelect";
import { LIST, toList } from "../sqlList";
import type { ContinueSummary } from "./types";

/**
 * Depth 0 is the seed itself, so depths 0 to 999 count at most 1000 messages. A row at depth 1000
 * does nothing but set `truncated`.
 */
const COUNTED_PREDECESSORS = 999;

// The walk goes one step further than it counts, to learn whether the chain was cut.
const SUMMARIES_SQL = `WITH RECURSIVE walk (seed, id, depth) AS (
    SELECT value, value, 0 FROM ${LIST}
    UNION ALL
    SELECT walk.seed, link.target_message_id, walk.depth + 1 FROM walk
    JOIN message_relations link ON link.source_message_id = walk.id AND link.relation_type = 'continuation'
    WHERE walk.depth <= ${COUNTED_PREDECESSORS}
  ),
  chain AS (
    SELECT walk.seed, max(walk.depth) AS depth, walk.id AS farthest_id,
      sum(step.id IS NOT NULL AND step.deleted_at_ms IS NULL) AS available
    FROM walk LEFT JOIN messages step ON step.id = walk.id
    WHERE walk.depth <= ${COUNTED_PREDECESSORS} GROUP BY walk.seed
  )
  SELECT chain.seed, chain.available,
    chain.seed IN (SELECT seed FROM walk WHERE depth > ${COUNTED_PREDECESSORS}) AS truncated,
    coalesce(flow.point_message_id, chain.farthest_id) AS root_id,
    coalesce(flow.depth, chain.depth) + 1 AS step_count,
    root.id IS NOT NULL AS root_available,
    ${excerptSql("root")} AS root_excerpt,
    ${mediaPreviewSql("root.id")} AS root_media_json
  FROM chain
  LEFT JOIN message_flow_index flow ON flow.message_id = chain.seed AND flow.flow_kind = 'continuation'
  LEFT JOIN messages root
    ON root.id = coalesce(flow.point_message_id, chain.farthest_id) AND root.deleted_at_ms IS NULL`;

interface SummaryRow {
  seed: string;
  available: number;
  truncated: number;
  root_id: string;
  /**
   * Taken from the flow index when it knows the seed, so it can exceed `available` with nothing
   * deleted: 1002 against 1000 for a chain of 1002.
   */
  step_count: number;
  root_available: number;
  root_excerpt: string | null;
  root_media_json: string | null;
}

function toContinueSummary(row: SummaryRow): ContinueSummary {
  // Without a preview the `rootMedia` key is left out of the result, not set to null.
  const rootMedia = parseMediaPreview(row.root_media_json);
  return {
    rootMessageId: row.root_id,
    rootAvailable: row.root_available === 1,
    rootExcerpt: row.root_excerpt,
    ...(rootMedia && { rootMedia }),
    latestMessageId: row.seed,
    stepCount: row.step_count,
    availableStepCount: row.available,
    truncated: row.truncated === 1,
  };
}

/** The chains that end in the given messages (no repeats), all in one statement. */
export async function readContinueSummaries(
  driver: SqlDriver,
  seedIds: readonly string[],
): Promise<Map<string, ContinueSummary>> {
  if (seedIds.length === 0) return new Map();
  const rows = await driver.getAllAsync<SummaryRow>(SUMMARIES_SQL, [toList(seedIds)]);
  return new Map(rows.map((row) => [row.seed, toContinueSummary(row)]));
}
