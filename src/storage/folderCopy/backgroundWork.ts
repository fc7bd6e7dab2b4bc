import { canPickDirectory } from "@/platform/storage/directoryHandles";
import type { DatabaseClient } from "@/repositories/client";
import { startBackgroundSaves } from "./backgroundSaves";
import { settleCutRestore } from "./restore";
import { reportOnly } from "./restoreCopy";
import { startTabWarnings } from "./tabBanner";
import { sweepZips } from "./zipHandOver";

/** What the copies need beside the screens. Returns a function that ends it. */
export function startBackgroundWork(db: DatabaseClient): () => void {
  settleCutRestore(db).catch(reportOnly);
  sweepZips();
  return canPickDirectory() ? startBackgroundSaves(db) : startTabWarnings(db);
}
