import { sealStorage } from "@/platform/storage/keyValue";
import type { DataWorker } from "@/platform/worker/dataWorker";
import { endLazyWorkers } from "@/platform/worker/lazyWorker";
import { type Ownership, onSuspension, reloadPage } from "@/platform/worker/owner";
import type { Notice } from "./frame";
import { saveUnsentText } from "./unsentText";

const SILENCE_LIMIT_MS = 3000;
// After a reload the page before this one holds the lock for a moment; that is no other tab.
const QUIET_WAIT_MS = 400;

const delay = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Resolves true when this page owns the notebook and may go on. If it had to wait in sight of the person,
 * it reloads once the lock is free: the other tab may have changed preferences or the app's version.
 */
export async function waitForOwnership(
  ownership: Ownership,
  wanted: boolean,
  show: (notice: Notice) => void,
): Promise<boolean> {
  // A page that sleeps in the browser's cache might be given the notebook, and would keep it from every other tab.
  const stopWatching = onSuspension({ suspend: ownership.release, wake: () => reloadPage() });
  const granted = ownership.granted.then(() => {
    stopWatching();
    return true;
  });
  // On a busy device the time may pass before the browser has answered at all; that is no other tab either.
  const grantedWithin = (ms: number) =>
    Promise.race([granted, delay(ms).then(async () => !(await ownership.isQueued()) && granted)]);
  const ask = async () => {
    wanted = true;
    ownership.request();
    const answered = await grantedWithin(SILENCE_LIMIT_MS);
    if (!answered) show({ kind: "otherTabSilent" });
    return answered;
  };

  if (wanted) {
    if (await ask()) return true;
  } else {
    if (await grantedWithin(QUIET_WAIT_MS)) return true;
    show({ kind: "openElsewhere", act: ask });
  }
  await ownership.granted;
  reloadPage({ takeOver: wanted });
  return false;
}

/**
 * Watches for the end of this page's time as the owner: another tab asks, the browser suspends the page, or
 * the worker dies. Such a page never goes on by itself, because what it holds in memory would overwrite
 * newer data. Returns a function that answers whether the end has begun.
 */
export function watchOwnership(
  ownership: Ownership,
  worker: DataWorker,
  show: (notice: Notice) => void,
): () => boolean {
  let ending = false;
  let ended = false;

  function letGo() {
    if (ended) return;
    ending = ended = true;
    void saveUnsentText();
    sealStorage();
    endLazyWorkers();
    worker.stop();
    ownership.release();
  }

  async function handOver() {
    await saveUnsentText();
    // Answered after every command that was posted before it, a send under way included.
    await Promise.race([worker.call(["closeDatabases"]).catch(() => {}), delay(SILENCE_LIMIT_MS)]);
    letGo();
  }

  ownership.onRequest(() => {
    ending = true;
    void saveUnsentText();
    // The screens go first: nothing more can be typed, and what they save as they close is flushed too.
    show({
      kind: "openElsewhere",
      act: () => void handedOver.then(() => reloadPage({ takeOver: true })),
    });
    const handedOver = handOver();
  });

  void worker.died.then(() => {
    letGo();
    show({ kind: "storeStopped", act: () => reloadPage() });
  });

  onSuspension({ suspend: letGo, wake: () => reloadPage() });
  return () => ending;
}
