import { giveWay } from "@/platform/timers";
import { type RepositoryContext, withTransaction } from "../context";

const ITEMS_PER_STEP = 500;

/** Works through a long list in several transactions, and lets waiting reads go between them. */
export async function inSteps<Item>(
  ctx: RepositoryContext,
  items: readonly Item[],
  work: (ctx: RepositoryContext, items: Item[]) => Promise<void>,
): Promise<void> {
  for (let start = 0; start < items.length; start += ITEMS_PER_STEP) {
    await withTransaction(ctx, (ctx) => work(ctx, items.slice(start, start + ITEMS_PER_STEP)));
    // Inside a caller's transaction, waiting reads would see rows that may yet be rolled back.
    if (!ctx.tx.inTransaction) await giveWay();
  }
}
