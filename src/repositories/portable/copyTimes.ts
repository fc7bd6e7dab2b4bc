import { type RepositoryContext, withTransaction } from "../context";

// The times of the copies that this notebook has written or was about to write. They lie in the database, so that a
// notebook that was brought back from a backup doesn't know the copies that it has written since.

/** A write that was given up may still arrive a little later. */
const TIMES_KEPT = 20;

/**
 * Whether the copy with the times `found` may be replaced by one of the time `next`: all of them must be this
 * notebook's, unless the person has just `chosen` that copy's folder. Call it before anything is written, so that
 * the notebook knows its copy wherever a save is cut off.
 */
export function claimCopy(
  ctx: RepositoryContext,
  found: readonly number[],
  next: number,
  chosen: boolean,
): Promise<boolean> {
  return withTransaction(ctx, async ({ driver }) => {
    const row = await driver.getFirstAsync<{ value: string }>(
      "SELECT value FROM local_state WHERE key = 'copy_times'",
    );
    const known: number[] | null = row && JSON.parse(row.value);
    if (known && !chosen && !found.every((time) => known.includes(time))) return false;
    const times = [...new Set([...(known ?? []).filter((time) => !found.includes(time)), ...found, next])];
    await driver.runAsync("INSERT OR REPLACE INTO local_state (key, value) VALUES ('copy_times', ?)", [
      JSON.stringify(times.slice(-TIMES_KEPT)),
    ]);
    return true;
  });
}
