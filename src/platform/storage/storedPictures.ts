import { noRoom } from "./fullDisk";
import { indexedStore } from "./indexedStore";
import { mayUseIndexedStores } from "./roomLeft";

const transact = indexedStore("orvelline-scans", "pictures");

async function proveRoom(): Promise<void> {
  if (!(await mayUseIndexedStores())) throw noRoom();
}

/** Pictures that aren't imported yet, by id. For the page that owns the notebook; all reject on a full disk. */
export const storedPictures = {
  async add(id: string, picture: Blob): Promise<void> {
    await proveRoom();
    await transact("readwrite", (pictures) => pictures.put(picture, id));
  },
  async read(id: string): Promise<Blob> {
    await proveRoom();
    const picture = await transact<Blob | undefined>("readonly", (pictures) => pictures.get(id));
    if (!picture) throw new Error("the picture has gone");
    return picture;
  },
  async removeAllBut(ids: readonly string[]): Promise<void> {
    await proveRoom();
    await transact("readwrite", (pictures) => {
      const keys = pictures.getAllKeys();
      keys.onsuccess = () => {
        for (const key of keys.result) if (!ids.includes(String(key))) pictures.delete(key);
      };
      return keys;
    });
  },
};
