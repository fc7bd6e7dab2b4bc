import { indexedStore } from "./indexedStore";

// The service worker puts in what other apps share, and the page takes it out.

/** Any web page can post a share, so few may wait. */
const MAX_WAITING = 3;

export interface PostedShare {
  title: string;
  text: string;
  url: string;
  files: File[];
  /** How many items weren't kept. */
  refused: number;
}

export interface WaitingShare extends PostedShare {
  id: number;
}

const transact = indexedStore("orvelline-shares", "shares", { keyPath: "id", autoIncrement: true });

export const shareInbox = {
  /** When too many wait, the oldest gives way. */
  async add(share: PostedShare): Promise<void> {
    await transact("readwrite", (shares) => {
      const keys = shares.getAllKeys();
      keys.onsuccess = () => {
        for (const key of keys.result.slice(0, 1 - MAX_WAITING)) shares.delete(key);
      };
      return shares.add(share);
    });
  },
  async oldest(): Promise<WaitingShare | null> {
    return (await transact("readonly", (shares) => shares.getAll(null, 1)))[0] ?? null;
  },
  remove: (id: number): Promise<void> => transact("readwrite", (shares) => shares.delete(id)),
};

/** Only the browsers that offer to install an app by themselves also list it in the system's share sheet. */
export const canBeShareTarget = (): boolean => "onbeforeinstallprompt" in globalThis;
