// The worker of the folder copy: all that is parsed, rendered, read from a copy or written to one.
import { parseSnapshot } from "@/database/portable";
import { fileUri } from "@/platform/files/addresses";
import { openSyncFile, privateFiles } from "@/platform/files/privateFiles";
import { writeWhole } from "@/platform/files/syncFile";
import { serveCalls } from "@/platform/worker/rpc";
import { createDeviceFolderAdapter, unlessMissing } from "./adapters/deviceFolder";
import type { FolderAdapter } from "./adapters/folderAdapter";
import { createZipFolder, foldersOfZip } from "./adapters/zipFolder";
import { readLocalAttachment } from "./copy/localAttachments";
import { type OpenCopy, openCopy } from "./copy/openCopy";
import { isRoot, standingOf } from "./copy/ownership";
import { publishFolder, type WrittenFiles } from "./copy/publish";
import { removeOldZips, ZIPS } from "./zipFiles";

/**
 * Folders are both created and found by this name. With another one, an existing folder would be
 * recognised only by the copy inside it.
 */
const ROOT_NAME = "Orvelline";

/**
 * Shared by both kinds of save. It answers with a few plain fields instead of the whole result,
 * since the answer has to travel from the worker to the page.
 */
async function publish(folder: FolderAdapter, state: Blob, ownerId: string, writtenBefore: WrittenFiles) {
  const published = await publishFolder(folder, {
    snapshot: parseSnapshot(await state.text()),
    ownerId,
    localAttachment: (source) => readLocalAttachment(privateFiles, source),
    writtenBefore,
  });
  // Nothing was published. A save to a directory passes this null on, while saveToZip turns it
  // into an error.
  if (!published) return null;
  return {
    createdAtMs: published.manifest.createdAtMs,
    skipped: published.skipped,
    lackedRoom: published.lackedRoom,
    written: published.written,
  };
}

/** The picked directory itself when it holds a copy or has our name, else the one of our name inside it. */
async function resolveRoot(picked: FileSystemDirectoryHandle, create: boolean) {
  // The name is compared first, which needs no look into the directory. A directory of any other
  // name is taken only if it holds a copy, so picking the parent of our folder goes on to the next
  // line.
  if (picked.name === ROOT_NAME || (await isRoot(createDeviceFolderAdapter(picked)))) return picked;
  // Not awaited here: without `create` a missing directory rejects with a NotFoundError, and
  // unlessMissing needs the promise to deal with that.
  const inside = picked.getDirectoryHandle(ROOT_NAME, { create });
  return create ? inside : unlessMissing(inside);
}

async function rootOfZip(zip: Blob): Promise<FolderAdapter | null> {
  // Looks at one folder after the other and stops at the first that is a root. A zip without one
  // gives null.
  for (const folder of await foldersOfZip(zip)) if (await isRoot(folder)) return folder;
  return null;
}

/**
 * Kept between calls, because the page restores in several steps: it opens a copy, and then brings
 * in, undoes or takes over that same one.
 */
let copy: OpenCopy | null = null;

function opened(): OpenCopy {
  // Reached when no copy was opened, or when the last source held none.
  if (!copy) throw new Error("nothing to restore");
  return copy;
}

const jobs = {
  resolveRoot,

  standing: (root: FileSystemDirectoryHandle, ownerId: string) =>
    standingOf(createDeviceFolderAdapter(root), ownerId),

  // `written` tells publishFolder what earlier saves have put into this directory, and the answer
  // carries a `written` of its own.
  saveToDirectory: (root: FileSystemDirectoryHandle, state: Blob, ownerId: string, written: WrittenFiles) =>
    publish(createDeviceFolderAdapter(root), state, ownerId, written),

  /** The zip grows in a private file, so that its size is not limited by the memory. */
  async saveToZip(state: Blob, ownerId: string): Promise<{ zip: Blob; skipped: string[] }> {
    await removeOldZips(privateFiles);
    const uri = fileUri(ZIPS, `${crypto.randomUUID()}.zip`);
    const file = await openSyncFile(uri);
    try {
      // The size is asked anew for each chunk, so the chunks line up one behind the other without
      // a counter of their own.
      const folder = createZipFolder((chunk) => writeWhole(file, chunk, file.getSize()));
      // A new zip holds nothing yet, so the map of files written before is empty.
      const published = await publish(folder, state, ownerId, new Map());
      // The order matters: finish the zip, flush, close, and only then read the file back as the
      // Blob that goes to the page.
      await folder.finish();
      file.flush();
      file.close();
      const zip = await privateFiles.read(uri);
      if (!zip || !published) throw new Error("the zip was not written");
      return { zip, skipped: published.skipped };
    } catch (error) {
      // Closed before it is removed, so that no open handle is left on the file. A failed save
      // thus leaves no half-written zip of the notebook's size behind.
      file.close();
      await privateFiles.remove(uri);
      throw error;
    }
  },

  /** Only reads. The jobs below work on the copy that was opened last. */
  async openCopy(source: FileSystemDirectoryHandle | Blob) {
    const folder = source instanceof Blob ? await rootOfZip(source) : createDeviceFolderAdapter(source);
    // A zip without a root sets `copy` to null as well, so a later `bringIn` throws instead of
    // working on the copy of an earlier source.
    copy = folder && (await openCopy(folder, privateFiles));
    return copy?.summary ?? null;
  },
  messageIds: async () => opened().messageIds,
  bringIn: () => opened().bringIn(),
  undo: () => opened().undo(),
  takeOver: (ownerId: string) => opened().takeOver(ownerId),
  // The keys come from the caller; which copy they belong to is settled by the last `openCopy`.
  removeReleased: (storageKeys: readonly string[]) => opened().removeReleased(storageKeys),
};

export type CopyJobs = typeof jobs;

// Stands last, because `jobs` is a constant and must be filled before calls are served from it.
serveCalls(self, jobs);
