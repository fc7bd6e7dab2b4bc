/*
 * Watches the inbox of shares from other apps and shows a receiver for one share at a time. While
 * the app is active, no alert is up and no share is open, it asks for the oldest share, passing
 * along the ids already closed. Closing a share sets off the next look, and so does returning to
 * the app.
 */
import { useEffect, useState } from "react";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { diagnostics } from "@/diagnostics/diagnostics";
import { createGeneration } from "@/lib/generation";
import { together } from "@/lib/listen";
import { useStore } from "@/lib/useStore";
import { currentAlert } from "@/platform/alert";
import { appState } from "@/platform/appState";
import { nativeBaselineNumber } from "@/platform/build";
import { runAfterInteractions } from "@/platform/idle";
import { shareInbox, type WaitingShare } from "@/platform/storage/shareInbox";
import { AppErrorBoundary } from "@/shell/recovery/AppErrorBoundary";

const SHARE_BASELINE = 21;

const receiver = lazyComponent(() => import("./ShareReceiver").then(({ ShareReceiver }) => ShareReceiver));

function IncomingShares() {
  const [share, setShare] = useState<WaitingShare | null>(null);
  // Closed shares, whether settled or not. This is kept in memory only, so an unsettled share can
  // come up again after a restart.
  const [seenIds, setSeenIds] = useState<ReadonlySet<number>>(new Set());
  // The next share's sheet would cover what was said about the last.
  const alerting = useStore(currentAlert) !== null;
  const looks = useStore(appState) === "active" && !alerting && share === null;
  useEffect(() => {
    if (!looks) return;
    // If the app goes to the background or an alert appears during a reading, the cleanup cancels
    // it and its late answer is dropped.
    const readings = createGeneration();
    const isCurrent = readings.next();
    const look = () => shareInbox.oldest(seenIds).then((found) => isCurrent() && setShare(found));
    // Not at once: opening the inbox would compete with the notebook's first read.
    return together(runAfterInteractions(look), readings.cancel);
  }, [looks, seenIds]);
  if (!share) return null;

  // Removal runs on its own and nothing waits for it. If it fails, that is reported, and the id
  // that `close` notes still goes along with the next look.
  const settle = () => {
    shareInbox.remove(share.id).catch((error) => diagnostics.report("share_clear_failed", error));
  };
  const close = (again?: Promise<void>) => {
    setSeenIds((ids) => new Set([...ids, share.id]));
    setShare(null);
    // Once `again` resolves, the id is taken out of the set. The new set runs the effect again, so
    // the share can be found without a restart.
    void again?.then(() => setSeenIds((ids) => new Set([...ids].filter((id) => id !== share.id))));
  };
  return (
    <LazyView
      key={share.id}
      of={receiver}
      onMissing={() => close()}
      share={share}
      onSettled={settle}
      onClose={close}
    />
  );
}

/** Receives what other apps have shared, one share after the other. Its failure never takes the app down. */
export function IncomingShareHost() {
  // A build that reports no baseline number counts as 0 and shows nothing.
  if ((nativeBaselineNumber() ?? 0) < SHARE_BASELINE) return null;
  return (
    <AppErrorBoundary fallback={() => null}>
      <IncomingShares />
    </AppErrorBoundary>
  );
}
