import type { SqlDriver } from "@/database";
import type { MergeMode } from "@/domain";

export interface MergeSource {
  messageId: string;
  position: number;
}

export function readMergeSources(driver: SqlDriver, mergeId: string): Promise<MergeSource[]> {
  return driver.getAllAsync<MergeSource>(
    `SELECT source_message_id AS messageId, position FROM message_merge_sources
     WHERE merge_id = ? ORDER BY position`,
    [mergeId],
  );
}

export async function insertMerge(
  driver: SqlDriver,
  merge: { id: string; destinationMessageId: string; mode: MergeMode; createdAt: number },
  sources: readonly MergeSource[],
): Promise<void> {
  await driver.runAsync(
    "INSERT INTO message_merges (id, destination_message_id, mode, created_at_ms) VALUES (?, ?, ?, ?)",
    [merge.id, merge.destinationMessageId, merge.mode, merge.createdAt],
  );
  await driver.runAsync(
    `INSERT INTO message_merge_sources (merge_id, source_message_id, position)
     SELECT ?, value ->> 'messageId', value ->> 'position' FROM json_each(?)`,
    [merge.id, JSON.stringify(sources)],
  );
}
