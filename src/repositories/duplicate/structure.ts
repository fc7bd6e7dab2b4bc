import type { MergeMode } from "@/domain";
import type { RepositoryContext } from "../context";
import { insertMerge, readMergeSources } from "../merges/rows";

/** From the id of each copied message to the id of its copy. */
export type Copies = ReadonlyMap<string, string>;

/** The copies as a table: `key` is the original's id and `value` the copy's. */
const COPIES = "json_each(?1) copy";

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

async function copyRelations({ driver, ids }: RepositoryContext, copies: Copies, copiesJson: string) {
  // Continuations go first: where a reply attaches depends on whether its target continues something.
  const relations = await driver.getAllAsync<RelationRow>(
    `SELECT r.source_message_id AS source, r.target_message_id AS target, r.relation_type AS type,
       r.metadata_json, r.created_at_ms
     FROM ${COPIES} CROSS JOIN message_relations r ON r.source_message_id = copy.key
     ORDER BY r.relation_type <> 'continuation', copy.id`,
    [copiesJson],
  );
  for (const relation of targetsFirst(relations)) {
    const source = copies.get(relation.source);
    const target = copies.get(relation.target);
    if (!source || !target) continue;
    await driver.runAsync(
      `INSERT INTO message_relations
         (id, source_message_id, target_message_id, relation_type, metadata_json, created_at_ms)
       VALUES (?, ?, ?, ?, ?, ?)`,
      [ids.create(), source, target, relation.type, relation.metadata_json, relation.created_at_ms],
    );
  }
}

async function copyMerges({ driver, ids }: RepositoryContext, copies: Copies, copiesJson: string) {
  const merges = await driver.getAllAsync<{
    id: string;
    destinationMessageId: string;
    mode: MergeMode;
    createdAt: number;
  }>(
    `SELECT g.id, copy.value AS destinationMessageId, g.mode, g.created_at_ms AS createdAt
     FROM ${COPIES} CROSS JOIN message_merges g ON g.destination_message_id = copy.key
     ORDER BY g.created_at_ms, g.id`,
    [copiesJson],
  );
  for (const merge of merges) {
    const sources = await readMergeSources(driver, merge.id);
    const copied = sources.flatMap(({ messageId, position }) => {
      const copyId = copies.get(messageId);
      return copyId ? [{ messageId: copyId, position }] : [];
    });
    if (copied.length === 0 || copied.length < sources.length) continue;
    await insertMerge(driver, { ...merge, id: ids.create() }, copied);
  }
}

const COPY_DECORATION = [
  `INSERT INTO message_marks (message_id, kind, marked_at_ms)
   SELECT copy.value, k.kind, k.marked_at_ms
   FROM ${COPIES} CROSS JOIN message_marks k ON k.message_id = copy.key`,
  `INSERT INTO message_text_marks (message_id, mark_type, start_utf16, end_utf16)
   SELECT copy.value, t.mark_type, t.start_utf16, t.end_utf16
   FROM ${COPIES} CROSS JOIN message_text_marks t ON t.message_id = copy.key`,
  `INSERT INTO message_assets (message_id, asset_id, position)
   SELECT copy.value, ma.asset_id, ma.position
   FROM ${COPIES} CROSS JOIN message_assets ma ON ma.message_id = copy.key
   CROSS JOIN assets a ON a.id = ma.asset_id AND a.collected_at_ms IS NULL`,
];

/** Gives the copies the links, marks and attachments of their originals; a link with an end left out is dropped. */
export async function copyStructure(ctx: RepositoryContext, copies: Copies): Promise<void> {
  const copiesJson = JSON.stringify(Object.fromEntries(copies));
  await copyRelations(ctx, copies, copiesJson);
  await copyMerges(ctx, copies, copiesJson);
  for (const sql of COPY_DECORATION) await ctx.driver.runAsync(sql, [copiesJson]);
}
