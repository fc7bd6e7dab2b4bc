import { rebuildFlowIndex, rebuildSearchIndex, removeTrashFromSearch, type SqlDriver } from "@/database";

/** What a rebuild must leave as it is. It stamps search documents anew, so their time is left out. */
const DERIVED_ROWS = {
  message_flow_index: "*",
  search_documents: "id, entity_type, entity_id, message_id, conversation_id, text",
  search_fts: "document_id, conversation_id, message_id, entity_type, text",
  search_marks: "*",
};

/** Each query finds the rows that break its rule. */
const BROKEN_RULES = {
  integrity: "SELECT * FROM pragma_integrity_check WHERE integrity_check <> 'ok'",
  "foreign key": "SELECT * FROM pragma_foreign_key_check",
  "left in the move scope": "SELECT * FROM connected_move_scope",
  "relation across conversations": `SELECT r.id FROM message_relations r
    JOIN messages s ON s.id = r.source_message_id JOIN messages t ON t.id = r.target_message_id
    WHERE s.conversation_id <> t.conversation_id`,
  "merge across conversations": `SELECT g.id FROM message_merges g
    JOIN message_merge_sources ms ON ms.merge_id = g.id
    JOIN messages s ON s.id = ms.source_message_id JOIN messages d ON d.id = g.destination_message_id
    WHERE s.conversation_id <> d.conversation_id`,
  "focus draft away from its message": `SELECT f.origin_message_id FROM focus_drafts f
    JOIN messages m ON m.id = f.origin_message_id WHERE m.conversation_id <> f.conversation_id`,
};

async function readRows(driver: SqlDriver, queries: [label: string, sql: string][]): Promise<string[]> {
  const lines: string[] = [];
  for (const [label, sql] of queries) {
    for (const row of await driver.getAllAsync(sql)) lines.push(`${label}: ${JSON.stringify(row)}`);
  }
  return lines;
}

const readDerived = (driver: SqlDriver) =>
  readRows(
    driver,
    Object.entries(DERIVED_ROWS).map(([table, columns]) => [table, `SELECT ${columns} FROM ${table}`]),
  );

/**
 * Everything that is wrong with a notebook, a line each: broken rules, and derived rows that differ from a
 * full rebuild. The rebuild is rolled back, so nothing is repaired.
 */
export async function findInconsistencies(driver: SqlDriver): Promise<string[]> {
  const found = await readRows(driver, Object.entries(BROKEN_RULES));
  await driver.execAsync("SAVEPOINT before");
  try {
    // It leaves the index some time after its deletion.
    while (await removeTrashFromSearch(driver));
    const kept = await readDerived(driver);
    await rebuildFlowIndex(driver);
    await rebuildSearchIndex(driver);
    const rebuilt = new Set(await readDerived(driver));
    for (const row of kept) if (!rebuilt.delete(row)) found.push(`stale in ${row}`);
    for (const row of rebuilt) found.push(`missing in ${row}`);
  } finally {
    await driver.execAsync("ROLLBACK TO before; RELEASE before");
  }
  return found;
}
