import {
  type PortableSnapshot,
  parseSnapshot,
  readSnapshot,
  rebuildFlowIndex,
  rebuildSearchIndex,
  type Transactor,
  writeSnapshot,
} from "@/database";
import { type RepositoryContext, withTransaction } from "./context";

export function createPortable(ctx: RepositoryContext, transactor: Transactor) {
  /** The whole notebook at one moment. Reads are served meanwhile; writes wait for its end. */
  const exportSnapshot = (): Promise<PortableSnapshot> =>
    transactor.exclusive(() => readSnapshot(ctx.driver, ctx.clock.now()));

  /** All or nothing, and without an event. The restored local user counts from the next open. */
  const restoreSnapshot = (snapshot: PortableSnapshot): Promise<void> =>
    withTransaction(ctx, async ({ driver }) => {
      await writeSnapshot(driver, snapshot);
      await rebuildSearchIndex(driver);
      await rebuildFlowIndex(driver);
    });

  return {
    exportSnapshot,
    restoreSnapshot,

    /** The snapshot as a JSON file. A file reaches the page as a handle; a record is copied there row by row. */
    exportSnapshotFile: async (): Promise<Blob> =>
      new Blob([JSON.stringify(await exportSnapshot())], { type: "application/json" }),

    /** Reads and checks the file before the transaction begins; also fails as `parseSnapshot` does. */
    restoreSnapshotFile: async (file: Blob): Promise<void> =>
      restoreSnapshot(parseSnapshot(await file.text())),
  };
}
