import type { PostedShare } from "./postedShare";
import { mayUseIndexedStores } from "./roomLeft";
import { fetchShares } from "./sharesInMemory";
import { type StoredShare, storedShares } from "./storedShares";

export type WaitingShare = StoredShare;

/** Those that aren't on the disk, because they have just come or because it is full. Their ids are negative. */
const unstored = new Map<number, PostedShare>();
let fetched = 0;

async function findOldest(passedOver: ReadonlySet<number>): Promise<WaitingShare | null> {
  if (canBeShareTarget()) await fetchShares((share) => unstored.set(--fetched, share));
  if (await mayUseIndexedStores()) {
    for (const [id, share] of unstored) if (await storedShares.add(share)) unstored.delete(id);
    const oldest = await storedShares.oldest(passedOver);
    if (oldest) return oldest;
  }
  for (const [id, share] of unstored) if (!passedOver.has(id)) return { ...share, id };
  return null;
}

let lastSearch: Promise<unknown> = Promise.resolve();

/** What other apps have shared, until the person has decided where it goes. For the page that owns the notebook. */
export const shareInbox = {
  /** The oldest but for these ids. Never rejects. One search after the other, or both would store what has just come. */
  oldest(passedOver: ReadonlySet<number>): Promise<WaitingShare | null> {
    const search = lastSearch.then(() => findOldest(passedOver));
    lastSearch = search;
    return search;
  },
  async remove(id: number): Promise<void> {
    if (id < 0) unstored.delete(id);
    else await storedShares.remove(id);
  },
};

/** Only the browsers that offer to install an app by themselves also list it in the system's share sheet. */
export const canBeShareTarget = (): boolean => "onbeforeinstallprompt" in globalThis;
