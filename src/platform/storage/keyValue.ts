/** Small preferences, flags and caches. Synchronous; every operation may throw, and every caller catches. */
export interface KeyValueStore {
  getItemSync(key: string): string | null;
  setItemSync(key: string, value: string): void;
  removeItemSync(key: string): void;
}

/** A null value is a removal. */
export type StorageChange = [key: string, value: string | null];
export type StorageEntry = [key: string, value: string];

/**
 * Counts the copies, here and in the file. A browser that dies as a whole may come back with a storage from up
 * to a minute earlier, whose number is then the lower one.
 */
export const COPY_NUMBER_KEY = "orvelline.copies";

/** Keeps a lasting copy of `Storage` in a file. */
export interface StorageCopier {
  note(...change: StorageChange): void;
  /** Posts all that was noted before it returns. */
  copyNow(): void;
}

let copier: StorageCopier | null = null;
let sealed = false;

function area(): typeof localStorage | null {
  try {
    return globalThis.localStorage ?? null;
  } catch {
    // A browser that blocks site data throws as soon as the property is read.
    return null;
  }
}

function writableArea(): typeof localStorage {
  const found = sealed ? null : area();
  if (!found) throw new Error("the key/value store can't be written");
  return found;
}

/** Answers from `localStorage`: there before the first paint, and safe when the page is killed right after a write. */
export const Storage: KeyValueStore = {
  getItemSync: (key) => area()?.getItem(key) ?? null,
  setItemSync(key, value) {
    writableArea().setItem(key, value);
    copier?.note(key, value);
  },
  removeItemSync(key) {
    const values = writableArea();
    if (values.getItem(key) === null) return;
    values.removeItem(key);
    copier?.note(key, null);
  },
};

/** Everything that `Storage` holds now; nothing when it can't be read, because a part would look like the whole. */
export function storageEntries(): StorageEntry[] {
  try {
    return storageKeys().map((key) => [key, Storage.getItemSync(key) ?? ""]);
  } catch {
    return [];
  }
}

export function storageKeys(): string[] {
  return Object.keys(area() ?? {});
}

export function copyStorageWith(next: StorageCopier): void {
  copier = next;
}

export function copyStorageNow(): void {
  copier?.copyNow();
}

/** Refuses all further writes: a page that has let go of the notebook would overwrite newer values with old ones. */
export function sealStorage(): void {
  sealed = true;
}
