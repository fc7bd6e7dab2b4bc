import { noRoom } from "./fullDisk";
import { indexedStore, isDataKept } from "./indexedStore";
import { Storage } from "./keyValue";
import { mayUseIndexedStores } from "./roomLeft";

const transact = indexedStore("orvelline-scans", "pictures");

/**
 * The ids of all pictures that may be there, noted before they are stored. On a full disk each use of IndexedDB can cost
 * the notebook, so a start without anything to remove leaves it alone.
 */
const NOTE_KEY = "orvelline.scans";

const notedIds = (): string[] => JSON.parse(Storage.getItemSync(NOTE_KEY) ?? "[]");

function note(ids: readonly string[]): void {
  if (ids.length > 0) Storage.setItemSync(NOTE_KEY, JSON.stringify(ids));
  else Storage.removeItemSync(NOTE_KEY);
}

async function proveRoom(): Promise<void> {
  if (!(await mayUseIndexedStores())) throw noRoom();
}

/** Pictures that aren't imported yet, by id. For the page that owns the notebook; all reject on a full disk. */
export const storedPictures = {
  /**
   * Rejects where the browser hasn't promised to keep the notebook: once the disk is full, Chromium was seen to evict all
   * of a site with such pictures, where without them it stayed.
   */
  async add(id: string, picture: Blob): Promise<void> {
    if (!(await isDataKept())) throw new Error("the browser may evict the notebook");
    note([...notedIds(), id]);
    await transact("readwrite", (pictures) => pictures.put(picture, id));
  },
  async read(id: string): Promise<Blob> {
    await proveRoom();
    const picture = await transact<Blob | undefined>("readonly", (pictures) => pictures.get(id));
    if (!picture) throw new Error("the picture has gone");
    return picture;
  },
  async removeAllBut(ids: readonly string[]): Promise<void> {
    if (notedIds().every((id) => ids.includes(id))) return;
    await proveRoom();
    await transact("readwrite", (pictures) => {
      const keys = pictures.getAllKeys();
      keys.onsuccess = () => {
        for (const key of keys.result) if (!ids.includes(String(key))) pictures.delete(key);
      };
      return keys;
    });
    note(ids);
  },
};
