import { mirrorStorageTo, Storage, storageEntries } from "@/platform/storage/keyValue";
import type { Caller } from "@/platform/worker/rpc";

// The copy in the worker's file is a safety net: none of its failures may stop the app.
const ignore = () => {};

export async function fillStorageFromFile(worker: Caller): Promise<void> {
  try {
    const entries = await worker.call<[string, string][]>(["storage", "entries"]);
    for (const [key, value] of entries) Storage.setItemSync(key, value);
  } catch {
    // The preferences keep their defaults.
  }
}

export function postStorageChanges(worker: Caller): void {
  mirrorStorageTo((key, value) => void worker.call(["storage", "write"], [key, value]).catch(ignore));
}

/** Brings the file up to date with changes that a killed page never posted. */
export function catchUpStorageFile(worker: Caller): void {
  const entries = storageEntries();
  if (entries.length > 0) worker.call(["storage", "replaceAll"], [entries]).catch(ignore);
}
