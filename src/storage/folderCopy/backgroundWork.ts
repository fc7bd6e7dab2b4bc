import { together } from "@/lib/listen";
import { windowKind } from "@/platform/erasableTab";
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
  if (!canPickDirectory()) return startTabWarnings(db);
  const stopSaves = startBackgroundSaves(db);
  // An app's own window may have a folder picker, too.
  return windowKind() === "insideApp" ? together(stopSaves, startTabWarnings(db)) : stopSaves;
}
