import {
  COPY_NUMBER_KEY,
  copyStorageWith,
  Storage,
  type StorageChange,
  type StorageEntry,
  storageEntries,
  storageKeys,
} from "@/platform/storage/keyValue";
import { giveWay } from "@/platform/timers";
import type { Caller } from "@/platform/worker/rpc";

// The copy in the worker's file is a safety net: none of its failures may stop the app.

const COPY_DELAY_MS = 1000;

/** Replaces the storage where the file holds a newer one, and says whether it did. */
export async function takeNewerCopy(worker: Caller): Promise<boolean> {
  try {
    // An empty storage was dropped by the browser, or has never been written.
    const number = storageKeys().length > 0 ? Number(Storage.getItemSync(COPY_NUMBER_KEY)) : -1;
    const entries = await worker.call<StorageEntry[]>(["storage", "entriesAfter"], [number]);
    if (entries.length === 0) return false;
    const copied = new Map(entries);
    for (const key of storageKeys()) if (!copied.has(key)) Storage.removeItemSync(key);
    for (const [key, value] of copied) Storage.setItemSync(key, value);
    return true;
  } catch {
    return false;
  }
}

/** From now on every change reaches the file within about a second. Returns a function that copies at once. */
export function copyStorageTo(worker: Caller): () => void {
  /** Null while the file may lack anything: at the start, and after a copy has failed. */
  let changes: Map<string, string | null> | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let holdsRemoval = false;

  function copyNow() {
    holdsRemoval = false;
    if (changes?.size === 0) return;
    try {
      Storage.setItemSync(COPY_NUMBER_KEY, String(Number(Storage.getItemSync(COPY_NUMBER_KEY)) + 1));
    } catch {
      return;
    } finally {
      clearTimeout(timer);
      timer = undefined;
    }
    const posted: StorageChange[] = changes ? [...changes] : storageEntries();
    const method = changes ? "write" : "replaceAll";
    changes = new Map();
    worker.call(["storage", method], [posted]).catch(() => {
      changes = null;
    });
  }

  const copyRemovals = () => {
    if (holdsRemoval) copyNow();
  };
  worker.beforeEachCall(copyRemovals);

  copyStorageWith({
    note(key, value) {
      changes?.set(key, value);
      if (value !== null) timer ??= setTimeout(copyNow, COPY_DELAY_MS);
      // What was sent or discarded mustn't come back, so a removal waits only for those that come with it.
      else if (!holdsRemoval) {
        holdsRemoval = true;
        void giveWay().then(copyRemovals);
      }
    },
    copyNow,
  });
  return copyNow;
}
