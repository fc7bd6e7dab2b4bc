import { useEffect } from "react";
import { diagnostics } from "@/diagnostics/diagnostics";
import { startWhenIdle } from "@/platform/lazyCode";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import type { DatabaseClient } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";

/** The database counts its changes itself, so none is missed before this code has loaded. */
function startSaves(db: DatabaseClient): () => void {
  return startWhenIdle(
    () => import("./backgroundSaves"),
    ({ startBackgroundSaves }) => startBackgroundSaves(db),
    (error) => diagnostics.report("local_folder_save_failed", error),
  );
}

/** Draws nothing, and keeps the folder copy up to date for as long as it is mounted. */
export function LocalFolderSync() {
  const db = useDatabase();
  useEffect(() => (canPickDirectory() ? startSaves(db) : undefined), [db]);
  return null;
}
