import { useEffect } from "react";
import { diagnostics } from "@/diagnostics/diagnostics";
import { runAfterInteractions } from "@/platform/idle";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import type { DatabaseClient } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";

/** The database counts its changes itself, so none is missed before this code has loaded. */
function startWhenIdle(db: DatabaseClient): () => void {
  let stop: (() => void) | null = runAfterInteractions(() =>
    import("./backgroundSaves").then(
      ({ startBackgroundSaves }) => {
        stop &&= startBackgroundSaves(db);
      },
      (error: unknown) => diagnostics.report("local_folder_save_failed", error),
    ),
  );
  return () => {
    stop?.();
    stop = null;
  };
}

/** Draws nothing, and keeps the folder copy up to date for as long as it is mounted. */
export function LocalFolderSync() {
  const db = useDatabase();
  useEffect(() => (canPickDirectory() ? startWhenIdle(db) : undefined), [db]);
  return null;
}
