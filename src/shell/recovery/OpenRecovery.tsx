import { useEffect } from "react";
import { useStore } from "@/lib/useStore";
import { activateWaitingUpdate, fetchUpdate, updateReady } from "@/platform/appUpdate";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import { reloadPage } from "@/platform/worker/owner";
import type { DatabaseOpenError } from "@/repositories/client";
import { useWebStrings } from "@/strings/useAppLanguage";
import { describeDatabaseOpenError } from "./describe";
import { RecoverySurface } from "./RecoverySurface";

async function moveToNewestVersion(): Promise<void> {
  await fetchUpdate();
  if (await activateWaitingUpdate()) reloadPage();
}

/** What stands in the app's place while the database doesn't open. */
export function OpenRecovery({ error, retry }: { error: DatabaseOpenError; retry(): void }) {
  const { title, body, canRetry } = describeDatabaseOpenError(error);
  const { storeFullTitle, storeFullBody } = useWebStrings();
  // Mostly a first start, or one after the browser has evicted the notebook: only room helps.
  const lacksRoom = error.kind === "migration" && seemsOutOfRoom(error);
  const updateWaits = useStore(updateReady);
  // A newer file means that this page came from an old cache, and nothing is being typed here. The screen has
  // no retry, so a version that arrives only later, with the network, is taken on as well.
  useEffect(() => {
    if (error.kind === "newer_schema") void moveToNewestVersion();
  }, [error, updateWaits]);
  return (
    <RecoverySurface
      title={lacksRoom ? storeFullTitle : title}
      body={lacksRoom ? storeFullBody : body}
      onRetry={canRetry ? retry : undefined}
    />
  );
}
