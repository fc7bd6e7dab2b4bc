import { dataWorker } from "../worker/dataWorker";
import { indexedStore } from "./indexedStore";
import type { PostedShare } from "./postedShare";
import { fetchShares, MAX_WAITING_SHARES } from "./sharesInMemory";

export interface WaitingShare extends PostedShare {
  id: number;
}

const transact = indexedStore("orvelline-shares", "shares", { keyPath: "id", autoIncrement: true });

/** When too many wait, the oldest gives way. */
async function store(share: PostedShare): Promise<void> {
  await transact("readwrite", (shares) => {
    const keys = shares.getAllKeys();
    keys.onsuccess = () => {
      for (const key of keys.result.slice(0, 1 - MAX_WAITING_SHARES)) shares.delete(key);
    };
    return shares.add(share);
  });
}

/** Those that aren't on the disk, because they have just come or because it is full. Their ids are negative. */
const unstored = new Map<number, PostedShare>();
let fetched = 0;

async function findOldest(): Promise<WaitingShare | null> {
  if (canBeShareTarget()) await fetchShares((share) => unstored.set(--fetched, share));
  try {
    // On a full disk, merely opening IndexedDB makes Chromium delete all that the site has stored.
    await dataWorker().call(["room", "prove"], [], { QuotaExceededError: DOMException });
    for (const [id, share] of unstored) {
      await store(share);
      unstored.delete(id);
    }
    return (await transact("readonly", (shares) => shares.getAll(null, 1)))[0] ?? null;
  } catch {
    const [first] = unstored;
    return first ? { ...first[1], id: first[0] } : null;
  }
}

let lastSearch: Promise<unknown> = Promise.resolve();

/** What other apps have shared, until the person has decided where it goes. For the page that owns the notebook. */
export const shareInbox = {
  /** Never rejects. One search after the other, or both would store what has just come. */
  oldest(): Promise<WaitingShare | null> {
    const search = lastSearch.then(findOldest);
    lastSearch = search;
    return search;
  },
  async remove(id: number): Promise<void> {
    if (!unstored.delete(id)) await transact("readwrite", (shares) => shares.delete(id));
  },
};

/** Only the browsers that offer to install an app by themselves also list it in the system's share sheet. */
export const canBeShareTarget = (): boolean => "onbeforeinstallprompt" in globalThis;
