import { indexedStore } from "./indexedStore";
import { type PostedShare, stillWaiting } from "./postedShare";

export interface StoredShare extends PostedShare {
  id: number;
}

const transact = indexedStore("orvelline-shares", "shares", { keyPath: "id", autoIncrement: true });

/** For a page and for the service worker. */
export const storedShares = {
  /** False if there was no room for it. */
  add(share: PostedShare): Promise<boolean> {
    const added = transact("readwrite", (shares) => {
      const waiting: IDBRequest<StoredShare[]> = shares.getAll();
      waiting.onsuccess = () => {
        const kept: PostedShare[] = stillWaiting([...waiting.result, share]);
        for (const old of waiting.result) if (!kept.includes(old)) shares.delete(old.id);
      };
      return shares.add(share);
    });
    return added.then(
      () => true,
      () => false,
    );
  },
  /** The oldest but for these ids. Null also if they can't be read. */
  oldest: (passedOver: ReadonlySet<number>): Promise<StoredShare | null> =>
    transact("readonly", (shares): IDBRequest<StoredShare[]> => shares.getAll()).then(
      (waiting) => waiting.find(({ id }) => !passedOver.has(id)) ?? null,
      () => null,
    ),
  remove: (id: number): Promise<void> => transact("readwrite", (shares) => shares.delete(id)),
};
