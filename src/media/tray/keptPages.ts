import { Storage, storageKeys } from "@/platform/storage/keyValue";
import { storedPictures } from "@/platform/storage/storedPictures";
import { finishBeforeNewStart } from "@/shell/boot/unsentText";

/** A scanned page that waits to be imported. */
export interface ScanPage {
  id: string;
  name: string;
  read(): Promise<Blob>;
}

/**
 * Lists the pages of one conversation. The list changes in the same moment as the tray does, so a page that ends right
 * after an import never brings back what was imported. The pictures follow it, into the list and out of the disk.
 */
const KEY_PREFIX = "composer-scan:";

/** The pages whose picture is on the disk. */
const stored = new Set<string>();
let lastJob = Promise.resolve();

export function readKeptPages(conversationId: string): ScanPage[] {
  try {
    const listed: [id: string, name: string][] = JSON.parse(
      Storage.getItemSync(KEY_PREFIX + conversationId) ?? "[]",
    );
    return listed.map(([id, name]) => {
      stored.add(id);
      return { id, name, read: () => storedPictures.read(id) };
    });
  } catch {
    return [];
  }
}

function list(conversationId: string, pages: readonly ScanPage[]): void {
  const listed = pages.filter(({ id }) => stored.has(id)).map(({ id, name }) => [id, name]);
  try {
    if (listed.length > 0) Storage.setItemSync(KEY_PREFIX + conversationId, JSON.stringify(listed));
    else Storage.removeItemSync(KEY_PREFIX + conversationId);
  } catch {
    // The pages in memory can still be imported.
  }
}

export const conversationsWithPages = (): string[] =>
  storageKeys()
    .filter((key) => key.startsWith(KEY_PREFIX))
    .map((key) => key.slice(KEY_PREFIX.length));

/** One job after the other, or a picture would be removed between its storing and its listing. Never rejects. */
function inLine(job: () => Promise<void>): Promise<void> {
  // Without room the pages stay in memory, and the next change tries again.
  lastJob = lastJob.then(job).catch(() => {});
  finishBeforeNewStart(lastJob);
  return lastJob;
}

const removeUnlisted = () =>
  storedPictures.removeAllBut(
    conversationsWithPages()
      .flatMap(readKeptPages)
      .map(({ id }) => id),
  );

/** Removes the pictures of erased conversations, and those that a page was storing when it ended. */
export const clearUnlistedPictures = (): Promise<void> => inLine(removeUnlisted);

/** To call after every change of a conversation's pages. What is gone doesn't come back from now on. */
export function keepPages(conversationId: string, currentPages: () => readonly ScanPage[]): void {
  list(conversationId, currentPages());
  void inLine(async () => {
    for (const { id, read } of currentPages()) {
      if (stored.has(id)) continue;
      await storedPictures.add(id, await read());
      stored.add(id);
      list(conversationId, currentPages());
    }
    await removeUnlisted();
  });
}
