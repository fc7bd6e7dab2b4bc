import { useEffect } from "react";
import { diagnostics } from "@/diagnostics/diagnostics";
import { startWhenIdle } from "@/platform/lazyCode";
import type { DatabaseClient } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";

/** The database counts its changes itself, so none is missed before this code has loaded. */
function startWork(db: DatabaseClient): () => void {
  return startWhenIdle(
    () => import("./backgroundWork"),
    ({ startBackgroundWork }) => startBackgroundWork(db),
    (error) => diagnostics.report("local_folder_save_failed", error),
  );
}

/** Draws nothing, and keeps the folder copy up to date for as long as it is mounted. */
export function LocalFolderSync() {
  const db = useDatabase();
  useEffect(() => startWork(db), [db]);
  return null;
}
