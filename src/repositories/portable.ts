import {
  type PortableSnapshot,
  readSnapshot,
  rebuildFlowIndex,
  rebuildSearchIndex,
  type Transactor,
  writeSnapshot,
} from "@/database";
import { type RepositoryContext, withTransaction } from "./context";

export function createPortable(ctx: RepositoryContext, transactor: Transactor) {
  return {
    /** The whole notebook at one moment. Reads are served meanwhile; writes wait for its end. */
    exportSnapshot: (): Promise<PortableSnapshot> =>
      transactor.exclusive(() => readSnapshot(ctx.driver, ctx.clock.now())),

    /** All or nothing, and without an event. The restored local user counts from the next open. */
    restoreSnapshot: (snapshot: PortableSnapshot): Promise<void> =>
      withTransaction(ctx, async ({ driver }) => {
        await writeSnapshot(driver, snapshot);
        await rebuildSearchIndex(driver);
        await rebuildFlowIndex(driver);
      }),
  };
}
