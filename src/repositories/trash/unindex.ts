import { removeTrashFromSearch, Transactor } from "@/database";
import { oneRunAtATime } from "@/lib/oneRunAtATime";
import { systemTimers } from "@/platform/timers";
import type { RepositoryContext } from "../context";
import { freeingTransaction } from "./freeingTransaction";

/** One screen asks several things in a row, and would wait for a turn of this work before each. */
const PAUSE_MS = 100;
const pause = () => new Promise<void>((resolve) => void systemTimers.after(PAUSE_MS, resolve));

/**
 * Takes what lies in the trash out of the search index. A long conversation takes seconds, so this goes on by itself
 * after the answer; only a caller's transaction waits for it. A search passes over the trash anyway: where a full disk
 * or the end of the page stops the work, the next deletion or start makes up for it.
 */
export function createUnindexTrash(ctx: RepositoryContext): () => Promise<void> {
  const removeSome = () =>
    freeingTransaction(ctx, ({ driver }) => removeTrashFromSearch(driver)).catch(() => false);
  if (!(ctx.tx instanceof Transactor)) {
    return async () => {
      while (await removeSome());
    };
  }
  const follow = oneRunAtATime(async () => {
    do await pause();
    while (await removeSome());
  });
  return async () => void follow();
}
