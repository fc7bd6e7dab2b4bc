import type { SqlDriver } from "@/database";
import { hasRelationSql } from "../records/messageSelect";
import type { RelationType } from "../records/types";
import { LIST, toList } from "../sqlList";

const SUBTREE_SQL = `WITH RECURSIVE subtree (id) AS (
    SELECT ?
    UNION
    SELECT link.source_message_id FROM subtree
    JOIN message_relations link
      ON link.target_message_id = subtree.id AND link.relation_type IN ('reply', 'continuation')
  )
  SELECT id FROM subtree`;

/** Binds the members of the subtree and their number, which ends the walk should the links form a loop. */
function recomputeSql(kind: RelationType): string {
  // A step of a chain is an attachment point of its own: its replies don't inherit from it.
  const passesOn = (id: string) => (kind === "reply" ? `NOT ${hasRelationSql(id, "continuation")}` : "1");
  const target = "link.target_message_id";
  return `WITH RECURSIVE entry (id, point, depth, hops) AS (
      SELECT link.source_message_id, coalesce(above.point_message_id, ${target}), coalesce(above.depth, 0) + 1, 0
      FROM message_relations link
      LEFT JOIN message_flow_index above
        ON above.message_id = ${target} AND above.flow_kind = '${kind}' AND ${passesOn(target)}
      WHERE link.source_message_id IN ${LIST} AND link.relation_type = '${kind}'
        AND NOT (${target} IN ${LIST} AND ${hasRelationSql(target, kind)} AND ${passesOn(target)})
      UNION ALL
      SELECT link.source_message_id, entry.point, entry.depth + 1, entry.hops + 1 FROM entry
      JOIN message_relations link ON ${target} = entry.id AND link.relation_type = '${kind}'
      WHERE entry.hops < ?2 AND ${passesOn("entry.id")}
    )
    INSERT OR REPLACE INTO message_flow_index (message_id, flow_kind, point_message_id, depth, created_at_ms)
    SELECT entry.id, '${kind}', entry.point, entry.depth, m.created_at_ms
    FROM entry CROSS JOIN messages m ON m.id = entry.id`;
}

/** Leaves the flow rows of a message and of all that hangs below it as a full rebuild would. */
export async function repairDetachedSubtree(driver: SqlDriver, messageId: string): Promise<void> {
  const subtree = await driver.getAllAsync<{ id: string }>(SUBTREE_SQL, [messageId]);
  const members = toList(subtree.map((row) => row.id));
  await driver.runAsync(`DELETE FROM message_flow_index WHERE message_id IN ${LIST}`, [members]);
  await driver.runAsync(recomputeSql("continuation"), [members, subtree.length]);
  await driver.runAsync(recomputeSql("reply"), [members, subtree.length]);
}
