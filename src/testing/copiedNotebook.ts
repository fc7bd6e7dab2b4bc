/*
 * Builds a notebook in memory whose messages can carry stored files, and publishes it into a
 * folder from which `load` reads it back under another user id. An imported file goes to the disk
 * first and into the database second, and the message then refers to it by its asset id. Saving
 * has two halves: `prepareSave` reads the snapshot and the owner once, and the function it returns
 * publishes that same state to each folder it is given.
 */
import type { AttachmentSource } from "@/database/portable";
import { storeAssetFiles } from "@/media/files/assetCommit";
import { createMemoryDisk } from "@/platform/fakes/memoryDisk";
import type { FolderAdapter } from "@/storage/folderCopy/adapters/folderAdapter";
import { mendAttachments } from "@/storage/folderCopy/files/attachments";
import { loadFolder } from "@/storage/folderCopy/files/load";
import { readLocalAttachment } from "@/storage/folderCopy/files/localAttachments";
import { publishFolder } from "@/storage/folderCopy/files/publish";
import { createCountingIds, openTestDatabase } from "./database";

export const load = (folder: FolderAdapter) => loadFolder(folder, { localUserId: "new-user", now: 1 });

/**
 * Shared by the whole module, so ids of two notebooks in one test differ: the first counts
 * n1-000001, the second n2-000001.
 */
let notebooksMade = 0;

/** A notebook as a first launch leaves it, with private files of its own. */
export async function openNotebookToCopy({ title }: { title?: string } = {}) {
  const { db, clock } = await openTestDatabase({ ids: createCountingIds(`n${++notebooksMade}`) });
  const disk = createMemoryDisk();
  const files = disk.start();
  const { id: conversationId } = await db.conversations.createConversation({ title });

  /** A document whose content is its name, unless another one is given. */
  async function importFile(name: string, content = name) {
    const id = crypto.randomUUID();
    const facts = { displayName: name, mimeType: "text/plain" };
    const size = content.length;
    const receipt = {
      version: 1,
      kind: "local-document-import",
      id,
      ...facts,
      size,
      importedAt: 1,
      fingerprint: "0".repeat(32),
    };
    // The bytes and their receipt are stored before the asset is registered, so no asset row
    // exists without its file. The storage key is the same id after "d-".
    await storeAssetFiles(files, "documents", id, new Blob([content]), JSON.stringify(receipt));
    const asset = await db.assets.registerAsset({
      ...facts,
      kind: "file",
      sizeBytes: size,
      storageKey: `d-${id}`,
    });
    return { assetId: asset.id, fileId: id };
  }

  return {
    db,
    disk,
    files,
    conversationId,
    importFile,
    async send(text: string, fileName?: string, content?: string) {
      // The clock stands still by itself; without this step, messages sent in a row would share
      // one time.
      clock.advance();
      const file = fileName === undefined ? undefined : await importFile(fileName, content);
      const { id } = await db.sendMessage({ conversationId, text, assetIds: file ? [file.assetId] : [] });
      return { messageId: id, fileId: file?.fileId ?? "" };
    },
    /** Takes the snapshot; the answer saves it, as often as a test likes. */
    async prepareSave() {
      clock.advance();
      const [snapshot, ownerId] = [await db.portable.exportSnapshot(), await db.portable.ownerId()];
      const localAttachment = (source: AttachmentSource) => readLocalAttachment(files, source);
      async function save(folder: FolderAdapter, copyId?: string, restoredMs?: number) {
        const saved = await publishFolder(folder, {
          snapshot,
          ownerId,
          copyId,
          restoredMs,
          localAttachment,
        });
        // When publishing gives no result, nothing is mended and that result is passed on.
        // Otherwise fields from the mending replace those of the same name in `saved`.
        return saved && { ...saved, ...(await mendAttachments(folder, localAttachment, saved)) };
      }
      return Object.assign(save, { snapshot });
    },
    async save(folder: FolderAdapter) {
      return (await this.prepareSave())(folder);
    },
  };
}
