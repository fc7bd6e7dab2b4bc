import {
  type ChangeCounts,
  type PortableSnapshot,
  parseSnapshot,
  readChangeCounts,
  readCountsAtOpening,
  readSnapshot,
  type Transactor,
  toSnapshotFile,
} from "@/database";
import { plainEqual } from "@/lib/plainEqual";
import type { RepositoryContext } from "../context";
import { claimCopy } from "./copyIds";
import { ensureOwnerId } from "./ownerId";
import { type CopiedTexts, compareTexts, isBlank, lostConversations, restoreSnapshot } from "./restore";

export interface SnapshotFile {
  /** A file reaches the page as a handle; a record would be copied there row by row. */
  file: Blob;
  /** The file holds at least these changes. */
  changes: ChangeCounts;
}

const CHANGED = Symbol("a write came between two reads");

/** Drafts may change while the rest is read. */
const withoutDrafts = ({ content, expired }: ChangeCounts) => content + expired;

export function createPortable(ctx: RepositoryContext, transactor: Transactor) {
  const { driver } = ctx;
  const changeCounts = () => transactor.exclusive(() => readChangeCounts(driver));

  /** The whole notebook at one moment, as JSON. Writes don't wait for it: it begins again after each. */
  async function exportSnapshotFile(): Promise<SnapshotFile> {
    for (;;) {
      const changes = await changeCounts();
      const unlessChanged = <Result>(read: () => Promise<Result>) =>
        transactor.exclusive(async () =>
          withoutDrafts(await readChangeCounts(driver)) === withoutDrafts(changes)
            ? read()
            : Promise.reject(CHANGED),
        );
      try {
        const snapshot = await readSnapshot(driver, ctx.clock.now(), unlessChanged);
        return { file: await toSnapshotFile(snapshot), changes };
      } catch (error) {
        if (error !== CHANGED) throw error;
      }
    }
  }

  return {
    /** The whole notebook at one moment. Reads are served meanwhile; writes wait for its end. */
    exportSnapshot: (): Promise<PortableSnapshot> =>
      transactor.exclusive(() => readSnapshot(driver, ctx.clock.now())),
    exportSnapshotFile,

    /** The restored local user counts from the next open; a write before that fails. */
    restoreSnapshot: (snapshot: PortableSnapshot, unsentAssetIds: readonly string[] = []) =>
      restoreSnapshot(ctx, snapshot, unsentAssetIds, ctx.ids.create()),
    /**
     * Reads and checks the file before the transaction begins; also fails as `parseSnapshot` does. Whoever names the new
     * owner id can tell after a crash whether there was a commit.
     */
    restoreSnapshotFile: async (
      file: Blob,
      unsentAssetIds: readonly string[] = [],
      ownerId = ctx.ids.create(),
    ) => restoreSnapshot(ctx, parseSnapshot(await file.text()), unsentAssetIds, ownerId),

    isBlank: (unsentAssetIds: readonly string[]) => isBlank(driver, unsentAssetIds),
    lostConversations: (ids: readonly string[]) => lostConversations(driver, ids),
    compareTexts: (copied: CopiedTexts) => compareTexts(driver, copied),
    ownerId: () => ensureOwnerId(ctx),
    claimCopy: (found: readonly string[], chosen: boolean) => claimCopy(ctx, found, chosen),

    changeCounts,
    /** The counts from before anything was written in this visit. */
    countsAtOpening: () => transactor.exclusive(() => readCountsAtOpening(driver)),
    /** Answers as soon as the counts are other than `seen`, however long that takes. */
    async nextChange(seen: ChangeCounts): Promise<ChangeCounts> {
      for (;;) {
        const committed = transactor.nextCommit();
        const counts = await changeCounts();
        if (!plainEqual(counts, seen)) return counts;
        await committed;
      }
    },
  };
}
