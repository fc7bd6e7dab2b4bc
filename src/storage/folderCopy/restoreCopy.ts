import { diagnostics } from "@/diagnostics/diagnostics";
import { DataWorkerStoppedError } from "@/platform/worker/dataWorker";
import type { DatabaseClient } from "@/repositories/client";
import type { OpenCopy } from "./files/openCopy";

/** For the steps that can no longer change the outcome. */
export const reportOnly = (error: unknown): void => diagnostics.report("local_folder_restore_failed", error);

/**
 * The files first and the database last, so that the one commit decides: a failure leaves the notebook blank,
 * and after the commit nothing fails any more. The restored notebook gets this owner id.
 */
export async function restoreCopy(
  copy: Pick<OpenCopy, "bringIn" | "undo" | "removeReleased">,
  { portable }: Pick<DatabaseClient, "portable">,
  unsentAssetIds: () => readonly string[],
  ownerId: string,
): Promise<void> {
  try {
    const { releasedKeys } = await portable.restoreSnapshotFile(
      await copy.bringIn(),
      unsentAssetIds(),
      ownerId,
    );
    await copy.removeReleased(releasedKeys).catch(reportOnly);
  } catch (error) {
    // A worker that stopped may have committed first. Files without rows do no harm; rows without files would.
    if (!(error instanceof DataWorkerStoppedError)) await copy.undo().catch(reportOnly);
    throw error;
  }
}
