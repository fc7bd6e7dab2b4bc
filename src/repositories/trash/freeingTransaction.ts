import { Transactor } from "@/database";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import { type RepositoryContext, withTransaction } from "../context";

/**
 * For work that leads out of a full disk. Where that refuses it, the log is emptied. Its file keeps its length, so the
 * next attempt finds room there.
 */
export async function freeingTransaction<T>(
  ctx: RepositoryContext,
  body: (ctx: RepositoryContext) => Promise<T>,
): Promise<T> {
  try {
    return await withTransaction(ctx, body);
  } catch (error) {
    const { tx, driver } = ctx;
    if (seemsOutOfRoom(error) && tx instanceof Transactor)
      await tx.exclusive(() => driver.getAllAsync("PRAGMA wal_checkpoint(RESTART)")).catch(() => {});
    throw error;
  }
}
