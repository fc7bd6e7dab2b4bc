import { liveRows, numberOf } from "@/database/portable";
import { inParallel } from "@/lib/inParallel";
import { removeAssetFiles, settleMarks, storeAssetFiles } from "@/media/files/assetCommit";
import { ASSET_SOURCES, parseStorageKey } from "@/media/files/assetPaths";
import type { FileSystem } from "@/platform/files/fileSystem";
import type { FolderAdapter } from "../adapters/folderAdapter";
import { keyOf, MANIFEST } from "./layout";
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
  const renames = snapshot.tables.conversation_events.filter(
    (row) => row.kind === "conversation_renamed" && row.title !== null,
  );
  const made: LoadedAttachment[] = [];

  const summary: CopySummary = {
    source,
    missing,
    complete,
    conversations: live.conversations.length,
    messages: live.messages.length,
    createdAtMs: snapshot.createdAtMs,
  };

  async function bringAttachment(attachment: LoadedAttachment, isSettled: boolean): Promise<void> {
    const { kind, id, path, size, receiptText } = attachment;
    // A database can be lost while its files stay.
    if (isSettled && (await readLocalAttachment(files, attachment))?.receipt === receiptText) return;
    const payload = await folder.copyOut(path);
    if (payload.size !== size) throw new Error("folder file changed");
    made.push(attachment);
    await storeAssetFiles(files, kind, id, payload, receiptText);
  }

  return {
    summary,
    texts: {
      messages: Object.fromEntries(live.messages.map((row) => [row.id, numberOf(row.updated_at_ms)])),
      // The latest comes last.
      titles: Object.fromEntries(renames.map((row) => [row.conversation_id, numberOf(row.created_at_ms)])),
    },

    /** Brings the attachments into the import store, and answers the snapshot for the database. */
    async bringIn(onProgress?: (done: number, total: number) => void): Promise<Blob> {
      // A file whose removal was cut off may look whole, and would go with the next start.
      const settled = new Set<string>();
      for (const kind of ASSET_SOURCES)
        for (const id of (await settleMarks(files, kind)).ids) settled.add(keyOf({ kind, id }));
      let done = 0;
      await inParallel(
        load.attachments,
        async (attachment) => {
          await bringAttachment(attachment, settled.has(keyOf(attachment)));
          onProgress?.(++done, load.attachments.length);
        },
        folder.copiesAtOnce,
      );
      return new Blob([JSON.stringify(snapshot)]);
    },

    /** After a failure: takes out again what `bringIn` has put there. */
    undo: async () =>
      void (await inParallel(made.splice(0), ({ kind, id }) => removeAssetFiles(files, kind, id))),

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
