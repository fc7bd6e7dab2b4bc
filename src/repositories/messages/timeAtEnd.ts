import { DAY_MS } from "@/domain";
import type { RepositoryContext } from "../context";

/**
 * The latest time that counts when something is written now. What stands later was written while the clock was
 * ahead, and mustn't take everything after it along; only a clock that is itself wrong can't tell.
 */
export function latestCredibleTime({ clock }: Pick<RepositoryContext, "clock">, leadMs = DAY_MS): number {
  const now = clock.now();
  return now < clock.earliest ? Number.MAX_SAFE_INTEGER : now + leadMs;
}

/** Now, or just after the newest credible message: the clock may have been set back since that was written. */
export async function timeAtEnd(ctx: RepositoryContext, conversationId: string): Promise<number> {
  const now = ctx.clock.now();
  const newest = await ctx.driver.getFirstAsync<{ createdAt: number }>(
    `SELECT created_at_ms AS createdAt FROM messages
     WHERE conversation_id = ? AND deleted_at_ms IS NULL AND created_at_ms <= ?
     ORDER BY created_at_ms DESC LIMIT 1`,
    [conversationId, latestCredibleTime(ctx)],
  );
  return Math.max(now, newest ? newest.createdAt + 1 : 0);
}

/** Raises the conversation in the home's order. False when it is missing, archived or in the trash. */
export async function noteActivity(ctx: RepositoryContext, conversationId: string, at: number) {
  const { changes } = await ctx.driver.runAsync(
    `UPDATE conversations SET updated_at_ms = ?2,
       last_activity_at_ms = iif(last_activity_at_ms > ?3, ?2, max(last_activity_at_ms, ?2))
     WHERE id = ?1 AND archived_at_ms IS NULL AND deleted_at_ms IS NULL`,
    [conversationId, at, latestCredibleTime(ctx)],
  );
  return changes > 0;
}
