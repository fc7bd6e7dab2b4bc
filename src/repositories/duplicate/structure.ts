import type { RepositoryContext } from "../context";
import { insertMerges, type NewMerge } from "../merges/rows";
import { COPIES, type Copies, toCopyList } from "./messages";
import { inSteps } from "./steps";

interface RelationRow {
  source: string;
  target: string;
  type: string;
  metadata_json: string | null;
  created_at_ms: number;
}

/**
 * The database derives a relation's flow row from that of its target, so every chain must be inserted from
 * its root down. Time doesn't give that order: a reply can be as old as its target, or older.
 */
function targetsFirst(relations: readonly RelationRow[]): RelationRow[] {
  const keyOf = (type: string, messageId: string) => `${type}:${messageId}`;
  const waiting = new Map(relations.map((relation) => [keyOf(relation.type, relation.source), relation]));
  return relations.flatMap(({ type, source }) => {
    const chain: RelationRow[] = [];
    for (let link = waiting.get(keyOf(type, source)); link; link = waiting.get(keyOf(type, link.target))) {
      waiting.delete(keyOf(type, link.source));
      chain.push(link);
    }
    return chain.reverse();
  });
}

/** Leaves out a link to a message that has no copy. */
export async function copyRelations(ctx: RepositoryContext, copies: Copies): Promise<void> {
  const { driver, ids } = ctx;
  // Continuations go first: where a reply attaches depends on whether its target continues something.
  const relations = await driver.getAllAsync<RelationRow>(
    `SELECT r.source_message_id AS source, r.target_message_id AS target, r.relation_type AS type,
       r.metadata_json, r.created_at_ms
     FROM ${COPIES} CROSS JOIN message_relations r ON r.source_message_id = copy.key
     ORDER BY r.relation_type <> 'continuation', copy.id`,
    [toCopyList(copies)],
  );
  const copied = targetsFirst(relations).flatMap((relation) => {
    const [source, target] = [copies.get(relation.source), copies.get(relation.target)];
    return source && target ? [{ ...relation, id: ids.create(), source, target }] : [];
  });
  await inSteps(ctx, copied, async ({ driver }, relations) => {
    await driver.runAsync(
      `INSERT INTO message_relations
         (id, source_message_id, target_message_id, relation_type, metadata_json, created_at_ms)
       SELECT value ->> 'id', value ->> 'source', value ->> 'target', value ->> 'type', value ->> 'metadata_json',
         value ->> 'created_at_ms'
       FROM json_each(?)`,
      [JSON.stringify(relations)],
    );
  });
}

/** Leaves out a merge with a source that has no copy. */
export async function copyMerges(ctx: RepositoryContext, copies: Copies): Promise<void> {
  const { driver, ids } = ctx;
  const merges = await driver.getAllAsync<Omit<NewMerge, "id" | "sourceMessageIds"> & { sources: string }>(
    `SELECT copy.value AS destinationMessageId, g.mode, g.created_at_ms AS createdAt,
       (SELECT json_group_array(source_message_id ORDER BY position) FROM message_merge_sources
        WHERE merge_id = g.id) AS sources
     FROM ${COPIES} CROSS JOIN message_merges g ON g.destination_message_id = copy.key
     ORDER BY g.created_at_ms, g.id`,
    [toCopyList(copies)],
  );
  const copied = merges.flatMap(({ sources, ...merge }) => {
    const originals: string[] = JSON.parse(sources);
    const sourceMessageIds = originals.flatMap((id) => copies.get(id) ?? []);
    const isWhole = originals.length > 0 && sourceMessageIds.length === originals.length;
    return isWhole ? [{ ...merge, id: ids.create(), sourceMessageIds }] : [];
  });
  await inSteps(ctx, copied, ({ driver }, merges) => insertMerges(driver, merges));
}
