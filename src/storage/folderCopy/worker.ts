// The worker of the folder copy: all that is parsed, rendered, read from a copy or written to one.
import { type AttachmentSource, parseSnapshot } from "@/database/portable";
import { fileUri } from "@/platform/files/addresses";
import { openSyncFile, privateFiles } from "@/platform/files/privateFiles";
import { writeWhole } from "@/platform/files/syncFile";
import { sendNotice, serveCalls } from "@/platform/worker/rpc";
import { createDeviceFolderAdapter } from "./adapters/deviceFolder";
import type { FolderAdapter } from "./adapters/folderAdapter";
import { createZipFolder } from "./adapters/zipFolder";
import { mendAttachments, type SaveResult } from "./files/attachments";
import { readLocalAttachment } from "./files/localAttachments";
import { type OpenCopy, openCopy } from "./files/openCopy";
import { copyIds, readOwnership } from "./files/ownership";
import { publishFolder, type SaveInput } from "./files/publish";
import { resolveRoot, rootOfZip } from "./findRoot";
import { removeOldZips, ZIPS } from "./zipFiles";

/**
 * saveToZip passes an owner alone, so the other two terms have to stay optional.
 */
type Terms = Pick<SaveInput, "ownerId" | "copyId" | "restoredMs">;

const localAttachment = (source: AttachmentSource) => readLocalAttachment(privateFiles, source);

/**
 * The state comes as a Blob and is parsed here, so the page's thread is spared the work on a large
 * notebook.
 */
const save = async (folder: FolderAdapter, state: Blob, terms: Terms) =>
  publishFolder(folder, { ...terms, snapshot: parseSnapshot(await state.text()), localAttachment });

/**
 * One copy for the whole worker. It is set by `openCopy` alone, and the jobs that restore reach it
 * through `opened`, so the page has to call `openCopy` first.
 */
let copy: OpenCopy | null = null;

function opened(): OpenCopy {
  if (!copy) throw new Error("nothing to restore");
  return copy;
}

const jobs = {
  resolveRoot,

  ownership: (root: FileSystemDirectoryHandle, ownerId: string) =>
    readOwnership(createDeviceFolderAdapter(root), ownerId),

  copyIds: (root: FileSystemDirectoryHandle) => copyIds(createDeviceFolderAdapter(root)),

  saveToDirectory: (root: FileSystemDirectoryHandle, state: Blob, terms: Terms) =>
    save(createDeviceFolderAdapter(root), state, terms),

  mendAttachments: (root: FileSystemDirectoryHandle, saved: SaveResult) =>
    mendAttachments(createDeviceFolderAdapter(root), localAttachment, saved),

  /** The zip grows in a private file, so that its size is not limited by the memory. */
  async saveToZip(state: Blob, ownerId: string): Promise<{ zip: Blob; skipped: string[] }> {
    // Comes before the new file exists, so the cleaning can't touch it. It is skipped while a zip
    // is being handed over.
    await removeOldZips(privateFiles);
    const uri = fileUri(ZIPS, `${crypto.randomUUID()}.zip`);
    const file = await openSyncFile(uri);
    try {
      // Each chunk goes to the current end of the file: after 1,000 bytes the next one is written
      // at 1,000.
      const folder = createZipFolder((chunk) => writeWhole(file, chunk, file.getSize()));
      const saved = await save(folder, state, { ownerId });
      // A zip ends with the directory of its entries, so the folder must be finished while the
      // file is still open, and the file is read back only after it is flushed and closed.
      await folder.finish();
      file.flush();
      file.close();
      const zip = await privateFiles.read(uri);
      // A save that gave no result counts as a failure too, although a file may exist: the throw
      // leads to the catch, which removes it.
      if (!zip || !saved) throw new Error("the zip was not written");
      return { zip, skipped: saved.skipped };
    } catch (error) {
      // Also reached when reading back fails, after the file was closed above, so `close` has to
      // bear a second call.
      file.close();
      await privateFiles.remove(uri);
      throw error;
    }
  },

  /** Only reads. The jobs below work on the copy that was opened last. */
  async openCopy(source: FileSystemDirectoryHandle | Blob) {
    // A Blob is taken for a zip, whose root must first be found. When there is none, `copy`
    // becomes null, which also forgets the copy opened before, and the answer is null.
    const folder = source instanceof Blob ? await rootOfZip(source) : createDeviceFolderAdapter(source);
    copy = folder && (await openCopy(folder, privateFiles));
    return copy?.summary ?? null;
  },
  texts: async () => opened().texts,
  // The arguments of each progress call travel as one array in a "progress" notice, while the call
  // itself is still waiting for its answer.
  bringIn: () => opened().bringIn((...progress) => sendNotice(self, "progress", progress)),
  undo: () => opened().undo(),
  takeOver: (ownerId: string) => opened().takeOver(ownerId),
  removeReleased: (storageKeys: readonly string[]) => opened().removeReleased(storageKeys),
};

/**
 * Being a type, it can be imported by the page without loading the worker's code there.
 */
export type CopyJobs = typeof jobs;

serveCalls(self, jobs);
