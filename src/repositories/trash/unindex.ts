import { removeTrashFromSearch, Transactor } from "@/database";
import { giveWay } from "@/platform/timers";
import type { RepositoryContext } from "../context";
import { freeingTransaction } from "./freeingTransaction";

/**
 * Takes what lies in the trash out of the search index. A search passes over the trash by itself, so a full disk may
 * refuse this: the next deletion or start makes up for it.
 */
export async function unindexTrash(ctx: RepositoryContext): Promise<void> {
  const removeSome = () => freeingTransaction(ctx, ({ driver }) => removeTrashFromSearch(driver));
  while (await removeSome().catch(() => false)) {
    // Inside a caller's transaction, waiting reads would see rows that may yet be rolled back.
    if (ctx.tx instanceof Transactor) await giveWay();
  }
}
