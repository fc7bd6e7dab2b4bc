/*
 * Reads and writes the stored form of merges: a row for each merge, and a row for each source with
 * its position. Writing takes a whole list at once, passed as a single JSON parameter that both
 * inserts unpack.
 */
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

export interface NewMerge {
  id: string;
  destinationMessageId: string;
  mode: MergeMode;
  createdAt: number;
  /** In their order. */
  sourceMessageIds: string[];
}

export async function insertMerges(driver: SqlDriver, merges: readonly NewMerge[]): Promise<void> {
  const params = [JSON.stringify(merges)];
  await driver.runAsync(
    `INSERT INTO message_merges (id, destination_message_id, mode, created_at_ms)
     SELECT value ->> 'id', value ->> 'destinationMessageId', value ->> 'mode', value ->> 'createdAt'
     FROM json_each(?)`,
    params,
  );
  // The key that json_each gives an array element is its index, so sources ["a", "b"] get
  // positions 0 and 1, the order readMergeSources sorts by.
  await driver.runAsync(
    `INSERT INTO message_merge_sources (merge_id, source_message_id, position)
     SELECT merge.value ->> 'id', source.value, source.key
     FROM json_each(?) merge, json_each(merge.value, '$.sourceMessageIds') source`,
    params,
  );
}
