import { indexedStore } from "./indexedStore";
import { MAX_WAITING_SHARES, type PostedShare } from "./postedShare";

export interface StoredShare extends PostedShare {
  id: number;
}

const transact = indexedStore("orvelline-shares", "shares", { keyPath: "id", autoIncrement: true });

/** For a page and for the service worker. */
export const storedShares = {
  /** False if there was no room for it. When too many wait, the oldest gives way. */
  add(share: PostedShare): Promise<boolean> {
    const added = transact("readwrite", (shares) => {
      const keys = shares.getAllKeys();
      keys.onsuccess = () => {
        for (const key of keys.result.slice(0, 1 - MAX_WAITING_SHARES)) shares.delete(key);
      };
      return shares.add(share);
    });
    return added.then(
      () => true,
      () => false,
    );
  },
  /** Null also if they can't be read. */
  oldest: (): Promise<StoredShare | null> =>
    transact("readonly", (shares) => shares.getAll(null, 1)).then(
      ([oldest = null]) => oldest,
      () => null,
    ),
  remove: (id: number): Promise<void> => transact("readwrite", (shares) => shares.delete(id)),
};
