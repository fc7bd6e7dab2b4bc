import type { KeyValueStore } from "../storage/keyValue";

/** What `Storage` holds; a test fills and clears it directly. */
export const storedValues = new Map<string, string>();

export const Storage: KeyValueStore = {
  getItemSync: (key) => storedValues.get(key) ?? null,
  setItemSync: (key, value) => void storedValues.set(key, value),
  removeItemSync: (key) => void storedValues.delete(key),
};

export const copyStorageNow = (): void => {};

export const storageKeys = (): string[] => [...storedValues.keys()];
