/** Small preferences, flags and caches. Synchronous; every operation may throw, and every caller catches. */
export interface KeyValueStore {
  getItemSync(key: string): string | null;
  setItemSync(key: string, value: string): void;
  removeItemSync(key: string): void;
}

/** Called with every change of `Storage`; a null value is a removal. */
export type StorageMirror = (key: string, value: string | null) => void;

let mirror: StorageMirror | null = null;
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

function updateMirror(key: string, value: string | null): void {
  if (!key.startsWith(UNCOPIED_PREFIX)) mirror?.(key, value);
}

/** Answers from `localStorage`: there before the first paint, and safe when the page is killed right after a write. */
export const Storage: KeyValueStore = {
  getItemSync: (key) => area()?.getItem(key) ?? null,
  setItemSync(key, value) {
    writableArea().setItem(key, value);
    updateMirror(key, value);
  },
  removeItemSync(key) {
    writableArea().removeItem(key);
    updateMirror(key, null);
  },
};

/**
 * Records that stand beside `Storage` and are never copied into its file: the journal of unsent text
 * would be stale there, and a stale record brings back text that was sent long ago.
 */
export const UNCOPIED_PREFIX = "orvelline.journal.";

/** Everything that `Storage` holds now; nothing when it can't be read, because a part would look like the whole. */
export function storageEntries(): [key: string, value: string][] {
  try {
    return storageKeys()
      .filter((key) => !key.startsWith(UNCOPIED_PREFIX))
      .map((key) => [key, Storage.getItemSync(key) ?? ""]);
  } catch {
    return [];
  }
}

export function storageKeys(): string[] {
  return Object.keys(area() ?? {});
}

export function mirrorStorageTo(next: StorageMirror | null): void {
  mirror = next;
}

/** Refuses all further writes: a page that has let go of the notebook would overwrite newer values with old ones. */
export function sealStorage(): void {
  sealed = true;
}
