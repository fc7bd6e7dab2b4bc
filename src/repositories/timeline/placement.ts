/*
 * Works out where a message stands: inside a combined message, under a reply's ancestor, inside a
 * chain, or as an item of its own. One SQL statement gathers the links, the flow index values and
 * two bounded walks, and plain functions turn that row into a flow position and a placement with
 * its container. The container may itself sit in another one, so the anchor lookup repeats the
 * read from container to container until it meets a message that has none.
 */
import type { SqlDriver } from "@/database";
import { hasRelationSql } from "../records/messageSelect";
import { IS_ABSORBED_REPLY_SQL, IS_INTERIOR_STEP_SQL, isShownSql, shownSuccessorsSql } from "./anchorRule";
import {
  AVAILABILITY_COLUMNS,
  AVAILABILITY_SOURCE,
  type AvailabilityRow,
  toAvailability,
} from "./availability";
import type { CollapsedInto, FlowPosition, FoundPlacement, Placement } from "./types";

export const REPLY_PATH_MAX = 32;
/**
 * Bounds the forward walk per read, not the anchor lookup: from the start of a chain with 1001
 * later steps, the first read reaches step 1000 and a second one goes on from there.
 */
export const CONTINUE_WALK_MAX = 1000;

/**
 * Without a flow index row the direct parent stands in as the attachment point, the same fallback
 * as in `toFlowPosition`.
 */
const ATTACHMENT_ID = "coalesce(reply_flow.point_message_id, reply_link.target_message_id)";

/**
 * Both walks start with the message itself as step 0, which the JSON columns leave out. `upward`
 * climbs reply links and ends at a parent that isn't shown, at a continuation or after 32 steps.
 * `forward` follows a single branch, the earliest shown successor with ties broken by id. At the
 * chain's end its subquery gives null, and that row stops the recursion and is filtered out.
 */
const PLACEMENT_SQL = `WITH RECURSIVE upward (step, id) AS (
    SELECT 0, ?1
    UNION ALL
    SELECT upward.step + 1, parent.id FROM upward
    JOIN message_relations link ON link.source_message_id = upward.id AND link.relation_type = 'reply'
    JOIN messages parent ON parent.id = link.target_message_id
    WHERE upward.step < ${REPLY_PATH_MAX} AND NOT ${hasRelationSql("upward.id", "continuation")}
      AND ${isShownSql("parent")}
  ),
  forward (step, id) AS (
    SELECT 0, ?1
    UNION ALL
    SELECT forward.step + 1,
      (SELECT successor.id ${shownSuccessorsSql("forward.id")} ORDER BY successor.created_at_ms, successor.id LIMIT 1)
    FROM forward WHERE forward.id IS NOT NULL AND forward.step < ${CONTINUE_WALK_MAX}
  )
  SELECT m.id, ${AVAILABILITY_COLUMNS},
    ${IS_ABSORBED_REPLY_SQL} AS absorbed,
    ${IS_INTERIOR_STEP_SQL} AS interior,
    reply_link.target_message_id AS parent_id,
    continuation_link.target_message_id AS predecessor_id,
    reply_flow.point_message_id AS attachment_id,
    reply_flow.depth AS attachment_depth,
    attachment_flow.point_message_id AS attachment_root_id,
    continuation_flow.point_message_id AS root_id,
    continuation_flow.depth AS root_depth,
    (SELECT json_group_array(id ORDER BY step) FROM upward WHERE step > 0) AS ancestors_json,
    (SELECT json_group_array(id ORDER BY step) FROM forward WHERE step > 0 AND id IS NOT NULL) AS forward_json
  FROM ${AVAILABILITY_SOURCE}
  LEFT JOIN message_flow_index attachment_flow
    ON attachment_flow.message_id = ${ATTACHMENT_ID} AND attachment_flow.flow_kind = 'continuation'
  WHERE m.id = ?1`;

interface PlacementRow extends AvailabilityRow {
  id: string;
  absorbed: number;
  interior: number;
  parent_id: string | null;
  predecessor_id: string | null;
  attachment_id: string | null;
  attachment_depth: number | null;
  attachment_root_id: string | null;
  root_id: string | null;
  root_depth: number | null;
  /** Nearest first. */
  ancestors_json: string;
  forward_json: string;
}

/**
 * Without an index row the direct predecessor is the best known root, and a message that continues
 * nothing is its own root.
 */
const rootOf = (row: PlacementRow) => row.root_id ?? row.predecessor_id ?? row.id;

function toFlowPosition(row: PlacementRow, forward: readonly string[]): FlowPosition {
  const continues = row.predecessor_id !== null;
  // A message with both links is treated as a chain step, so `reply` is null for it and `place`
  // can't make it a reply-child.
  if (row.parent_id !== null && !continues) {
    // For a reply to B, where B continues A, the attachment is B and the flow root is A.
    const attachmentMessageId = row.attachment_id ?? row.parent_id;
    return {
      flowRootMessageId: row.attachment_root_id ?? attachmentMessageId,
      role: "reply",
      backbone: null,
      reply: { attachmentMessageId, parentMessageId: row.parent_id, depth: row.attachment_depth ?? 1 },
    };
  }
  return {
    flowRootMessageId: rootOf(row),
    role: continues || forward.length > 0 ? "backbone" : "thought",
    backbone: {
      rootMessageId: rootOf(row),
      depth: row.root_depth ?? (continues ? 1 : 0),
      predecessorMessageId: row.predecessor_id,
      successorMessageId: forward[0] ?? null,
      endpointMessageId: forward.at(-1) ?? row.id,
      endpointExact: forward.length < CONTINUE_WALK_MAX,
    },
    reply: null,
  };
}

/** Farthest first. Replies may form a loop in foreign data, so the path ends at the first id met twice. */
function replyPathOf(row: PlacementRow): string[] {
  const path: string[] = [];
  for (const id of JSON.parse(row.ancestors_json) as string[]) {
    // The row lists the nearest ancestor first, so `unshift` turns the order round. With parents
    // B, A, B the path ends as A, B.
    if (id === row.id || path.includes(id)) break;
    path.unshift(id);
  }
  return path;
}

/**
 * The order of the tests is the precedence: a collapsed merge source stays one even if it is also
 * a reply or a chain step.
 */
function place(
  row: PlacementRow,
  collapsedInto: CollapsedInto | null,
  { reply }: FlowPosition,
  endpointId: string,
): Pick<FoundPlacement, "placement" | "container"> {
  if (collapsedInto) {
    return {
      placement: { kind: "merge-source", ...collapsedInto },
      container: collapsedInto.destinationMessageId,
    };
  }
  if (row.absorbed && reply) {
    const { attachmentMessageId, parentMessageId } = reply;
    // An empty path falls back to the direct parent, so `replyPath` has at least one id. A path of
    // 32 may have been cut below the real top, and then the attachment point is the container
    // instead of `top`.
    const [top = parentMessageId, ...below] = replyPathOf(row);
    const replyPath = [top, ...below];
    return {
      placement: {
        kind: "reply-child",
        attachmentMessageId,
        parentMessageId,
        focusOriginMessageId: parentMessageId,
        replyPath,
      },
      container: replyPath.length >= REPLY_PATH_MAX ? attachmentMessageId : top,
    };
  }
  // A message can't contain itself, so a walk that finds no other endpoint leaves it on the
  // timeline.
  if (row.interior && endpointId !== row.id) {
    return {
      placement: { kind: "continuation-step", focusCurrentMessageId: endpointId, rootMessageId: rootOf(row) },
      container: endpointId,
    };
  }
  return { placement: { kind: "timeline" }, container: null };
}

/** Where a message stands, in one statement. Deletion doesn't change the answer: callers test for it. */
export async function readPlacement(driver: SqlDriver, messageId: string): Promise<Placement> {
  const row = await driver.getFirstAsync<PlacementRow>(PLACEMENT_SQL, [messageId]);
  if (!row) return { status: "missing" };
  const availability = toAvailability(row);
  const forward = JSON.parse(row.forward_json) as string[];
  const flow = toFlowPosition(row, forward);
  return {
    status: "found",
    ...availability,
    flow,
    ...place(row, availability.collapsedInto, flow, forward.at(-1) ?? row.id),
  };
}

/** The message exists, and neither it nor its conversation is deleted. */
export function isLive(placement: Placement): placement is FoundPlacement {
  return placement.status === "found" && !placement.deleted && !placement.conversationDeleted;
}

/** The message whose item carries this one; null when none is reached. */
export async function resolveTimelineAnchor(
  driver: SqlDriver,
  placement: Placement,
  messageId: string,
): Promise<string | null> {
  // Containers may form a loop, and the set ends the search with null when one comes up again.
  const met = new Set([messageId]);
  let currentId = messageId;
  let current = placement;
  // The test runs for each container as well, so a deleted one on the way gives null.
  while (isLive(current)) {
    if (current.container === null) return currentId;
    if (met.has(current.container)) return null;
    currentId = current.container;
    met.add(currentId);
    current = await readPlacement(driver, currentId);
  }
  return null;
}
