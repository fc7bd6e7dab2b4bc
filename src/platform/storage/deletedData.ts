import { listen, together } from "@/lib/listen";
import { leavePrivateFiles } from "../files/privateRoot";
import { onSuspension } from "../worker/owner";

/** By then the browser has deleted all that it was told to. */
const CHECK_AFTER_MS = 1000;

type DetailedEstimate = StorageEstimate & { usageDetails?: { fileSystem?: number } };

/** Null where the browser doesn't tell. */
async function storedBytes(): Promise<number | null> {
  try {
    const { usage, usageDetails }: DetailedEstimate = await navigator.storage.estimate();
    // Of the private files alone, where it tells that: the service worker may be fetching the app anew.
    return (usageDetails ? (usageDetails.fileSystem ?? 0) : usage) ?? null;
  } catch {
    return null;
  }
}

/**
 * Calls the listener once the browser has deleted what the site has stored, because somebody asked it to or for want of
 * room. Nothing fails then: the data worker goes on writing to its open files, which nobody can open again. Returns a
 * function that ends it.
 */
export function onDataDeleted(listener: () => void): () => void {
  const end = new AbortController();
  // Some browsers always say that there is nothing.
  const bytesBefore = storedBytes();

  async function check(): Promise<void> {
    const comeBack = await leavePrivateFiles(end.signal);
    end.signal.addEventListener("abort", comeBack);
    await new Promise((resolve) => setTimeout(resolve, CHECK_AFTER_MS));
    const isDeleted = (await bytesBefore) && (await storedBytes()) === 0;
    if (!isDeleted) comeBack();
    else if (!end.signal.aborted) listener();
  }
  // One check at a time: those that still wait when the watch ends reject.
  const checkNow = () => void check().catch(() => {});

  return together(
    listen<StorageEvent>(window, "storage", ({ key }) => key === null && checkNow()),
    listen(navigator.serviceWorker, "controllerchange", () => {
      if (!navigator.serviceWorker.controller) checkNow();
    }),
    // Another page may have the notebook then, with files of its own.
    onSuspension({ suspend: () => end.abort(), wake() {} }),
    () => end.abort(),
  );
}
