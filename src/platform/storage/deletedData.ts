import { listen, together } from "@/lib/listen";
import { failedCalls } from "../failures";
import { leavePrivateFiles } from "../files/privateRoot";
import { runAfterInteractions } from "../idle";
import { onSuspension } from "../worker/owner";

/** By then the browser has deleted all that it was told to. */
const CHECK_AFTER_MS = 1000;
/** No notebook is smaller. Where the files aren't told apart, the preferences count too, which the page goes on writing. */
const NOTEBOOK_BYTES = 300_000;

type DetailedEstimate = StorageEstimate & { usageDetails?: { fileSystem?: number } };

/** Not a number where the browser doesn't tell. */
async function storedBytes(): Promise<number> {
  try {
    const { usage = Number.NaN, usageDetails }: DetailedEstimate = await navigator.storage.estimate();
    // Of the private files alone, where it tells that: the service worker may be fetching the app anew.
    return usageDetails ? (usageDetails.fileSystem ?? 0) : usage;
  } catch {
    return Number.NaN;
  }
}

/**
 * For an open notebook. Calls the listener once the browser has deleted what the site has stored, because somebody asked it
 * to or for want of room. In Chromium nothing fails then: the data worker goes on writing to its open files, which nobody
 * can open again. Firefox sends no event, but refuses the next write as on a full disk. Returns a function that ends it.
 */
export function onDataDeleted(listener: () => void): () => void {
  const end = new AbortController();
  // Some browsers always say that there is nothing.
  const bytesBefore = new Promise<number>((resolve) => {
    runAfterInteractions(() => resolve(storedBytes()));
  });
  const isGone = async () => (await bytesBefore) > NOTEBOOK_BYTES && (await storedBytes()) < NOTEBOOK_BYTES;

  async function check(): Promise<void> {
    const comeBack = await leavePrivateFiles(end.signal);
    end.signal.addEventListener("abort", comeBack);
    await new Promise((resolve) => setTimeout(resolve, CHECK_AFTER_MS));
    if (!(await isGone())) comeBack();
    else if (!end.signal.aborted) listener();
  }
  // One check at a time: those that still wait when the watch ends reject.
  const checkNow = () => void check().catch(() => {});

  return together(
    listen<StorageEvent>(window, "storage", ({ key }) => key === null && checkNow()),
    listen(navigator.serviceWorker, "controllerchange", () => {
      if (!navigator.serviceWorker.controller) checkNow();
    }),
    failedCalls.subscribe(async () => (await isGone()) && checkNow()),
    // Another page may have the notebook then, with files of its own.
    onSuspension({ suspend: () => end.abort(), wake() {} }),
    () => end.abort(),
  );
}
