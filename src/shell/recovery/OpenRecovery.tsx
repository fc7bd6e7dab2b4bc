import { useEffect } from "react";
import { useStore } from "@/lib/useStore";
import { activateWaitingUpdate, fetchUpdate, updateReady } from "@/platform/appUpdate";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import { reloadPage } from "@/platform/worker/owner";
import type { DatabaseOpenError } from "@/repositories/client";
import { useWebStrings } from "@/strings/useAppLanguage";
import { isDamage } from "./damagedNotebook";
import { describeDatabaseOpenError } from "./describe";
import { RecoverySurface } from "./RecoverySurface";

async function moveToNewestVersion(): Promise<void> {
  await fetchUpdate();
  if (await activateWaitingUpdate()) reloadPage();
}

/** What stands in the app's place while the database doesn't open. */
export function OpenRecovery({ error, retry }: { error: DatabaseOpenError; retry(): void }) {
  const { canRetry, ...described } = describeDatabaseOpenError(error);
  const strings = useWebStrings();
  // Mostly a first start, or one after the browser has evicted the notebook: only room helps.
  const lacksRoom = error.kind === "migration" && seemsOutOfRoom(error);
  const updateWaits = useStore(updateReady);
  // A newer file means that this page came from an old cache, and nothing is being typed here. The screen has
  // no retry, so a version that arrives only later, with the network, is taken on as well.
  useEffect(() => {
    if (error.kind === "newer_schema") void moveToNewestVersion();
  }, [error, updateWaits]);
  let words = described;
  if (lacksRoom) words = { title: strings.storeFullTitle, body: strings.storeFullBody };
  if (isDamage(error)) words = { title: strings.notebookDamagedTitle, body: strings.notebookUnreadableBody };
  return <RecoverySurface {...words} onRetry={canRetry ? retry : undefined} />;
}
