import { liveRows, textOf } from "@/database/portable";
import { removeAssetFiles, storeAssetFiles } from "@/media/files/assetCommit";
import { parseStorageKey } from "@/media/files/assetPaths";
import type { FileSystem } from "@/platform/files/fileSystem";
import type { FolderAdapter } from "../adapters/folderAdapter";
import { MANIFEST } from "./layout";
import { type FolderLoad, type LoadedAttachment, loadFolder } from "./load";
import { readLocalAttachment } from "./localAttachments";
import { writeOwnerMark } from "./ownership";

/** What the question before a restore is made of. */
export interface CopySummary extends Pick<FolderLoad, "source" | "missing" | "complete"> {
  conversations: number;
  messages: number;
  createdAtMs: number;
}

export type OpenCopy = NonNullable<Awaited<ReturnType<typeof openCopy>>>;

/** The file work of one restore. The copy is loaded once, so what comes back is what was asked about. */
export async function openCopy(folder: FolderAdapter, files: FileSystem) {
  const manifestAtLoad = await folder.readText(MANIFEST);
  const load = await loadFolder(folder, { localUserId: crypto.randomUUID(), now: Date.now() });
  if (!load) return null;
  const { snapshot, source, missing, complete } = load;
  const live = liveRows(snapshot.tables);
  const made: LoadedAttachment[] = [];

  const summary: CopySummary = {
    source,
    missing,
    complete,
    conversations: live.conversations.length,
    messages: live.messages.length,
    createdAtMs: snapshot.createdAtMs,
  };

  return {
    summary,
    messageIds: live.messages.map((row) => textOf(row.id)),

    /** Brings the attachments into the import store, and answers the snapshot for the database. */
    async bringIn(): Promise<Blob> {
      for (const attachment of load.attachments) {
        // A database can be lost while its files stay.
        if ((await readLocalAttachment(files, attachment))?.receipt === attachment.receiptText) continue;
        const payload = await folder.copyOut(attachment.path);
        if (payload.size !== attachment.size) throw new Error("folder file changed");
        made.push(attachment);
        await storeAssetFiles(files, attachment.kind, attachment.id, payload, attachment.receiptText);
      }
      return new Blob([JSON.stringify(snapshot)]);
    },

    /** After a failure: takes out again what `bringIn` has put there. */
    async undo(): Promise<void> {
      for (const { kind, id } of made.splice(0)) await removeAssetFiles(files, kind, id);
    },

    /** Makes the folder this notebook's, unless another device has saved to it since it was loaded. */
    async takeOver(ownerId: string): Promise<void> {
      if ((await folder.readText(MANIFEST)) !== manifestAtLoad) throw new Error("folder changed");
      await writeOwnerMark(folder, ownerId);
    },

    async removeReleased(storageKeys: readonly string[]): Promise<void> {
      for (const place of storageKeys.map(parseStorageKey)) {
        if (place) await removeAssetFiles(files, place.source, place.id);
      }
    },
  };
}
