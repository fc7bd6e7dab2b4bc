// The app's own data worker, import store, maintenance and folder copy, without its screens.
import { type AttachmentSource, liveRows, type PortableSnapshot } from "@/database/portable";
import { assetKeeping } from "@/media/assetKeeping";
import { parseStorageKey } from "@/media/files/assetPaths";
import { createLocalImportStorage, importWanted } from "@/media/import/importStore";
import { IMPORT_STORES } from "@/media/import/receipts";
import { registerCandidate } from "@/media/import/registerImport";
import { fileSystem, holdFile, releaseFile } from "@/platform/files/pageFiles";
import { connectDataWorker } from "@/platform/worker/dataWorker";
import { claimOwnership } from "@/platform/worker/owner";
import { purgeTrashedConversations } from "@/repositories/client";
import { assetRemoval, runStartUpMaintenance } from "@/shell/maintenance";
import { openNotebook } from "@/shell/openNotebook";
import { createDeviceFolderAdapter } from "@/storage/folderCopy/adapters/deviceFolder";
import { loadFolder } from "@/storage/folderCopy/files/load";
import { readLocalAttachment } from "@/storage/folderCopy/files/localAttachments";
import { connectFolder, openFolder, pickFolder } from "@/storage/folderCopy/folderAccess";
import { folderState } from "@/storage/folderCopy/folderState";
import { saveToFolder } from "@/storage/folderCopy/save";
import { type FoundNote, filesOf, NOTES_KEPT, type Step } from "../kills/notes";

const worker = connectDataWorker(
  new Worker(new URL("../../src/worker.ts", import.meta.url), { type: "module" }),
);
/**
 * Each step waits for the one before: ownership is granted, then the worker takes the files, then
 * the notebook opens. Whoever needs the database awaits this one promise, so it is opened once per
 * page.
 */
const opened = claimOwnership()
  .granted.then(worker.takeFiles)
  .then(openNotebook)
  .then(({ db }) => db);

const stores = {
  documents: createLocalImportStorage(IMPORT_STORES.documents),
  media: createLocalImportStorage(IMPORT_STORES.media),
};
/**
 * Given by hand, as the generated bytes are neither a real PDF nor a real JPEG.
 */
const FACTS = {
  documents: { name: "Plan.pdf", mimeType: "application/pdf" },
  media: { name: "Photo.jpg", mimeType: "image/jpeg", metadata: { type: "image", width: 4, height: 3 } },
} as const;

/**
 * Takes the bytes through an import: held under a URI, imported by the store, then registered in
 * the database. The URI is released only after that, because the import is handed the URI and not
 * the bytes.
 */
async function attach(source: keyof typeof stores, bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  const uri = holdFile(new Blob([bytes]), FACTS[source].name);
  await stores[source].recover();
  const candidate = await importWanted(stores[source], { ...FACTS[source], uri });
  const asset = await registerCandidate((await opened).assets, source, candidate);
  releaseFile(uri);
  return asset.id;
}

/**
 * Notes a step before its work begins, and "sent" only once the message is answered, so the last
 * note tells what a kill may have cut off. The number serves as title and as text: `eraseUpTo`
 * picks conversations by the one, `notesOf` reads the other.
 */
async function send(number: number): Promise<void> {
  const db = await opened;
  const { document, photo } = filesOf(number);
  await noteStep("importing", number);
  const assetIds = [await attach("documents", document), await attach("media", photo)];
  await noteStep("sending", number);
  const { id: conversationId } = await db.conversations.createConversation({ title: String(number) });
  await db.sendMessage({ conversationId, text: String(number), assetIds });
  await noteStep("sent", number);
}

/** Also empties the Recycle Bin of what an earlier kill has left there. */
async function eraseUpTo(number: number): Promise<void> {
  const db = await opened;
  const old = (await db.conversations.listConversations()).filter(({ title }) => Number(title) <= number);
  // With nothing old enough, no step is noted and the bin isn't touched either. That is the case
  // for the first notes, where the limit is still below 1.
  if (old.length === 0) return;
  await noteStep("erasing", number);
  await db.deleteConversations({ conversationIds: old.map(({ id }) => id) });
  const { failedFiles } = await purgeTrashedConversations(
    { ...db, ...assetRemoval(db, assetKeeping) },
    (await db.trash.listTrashedConversations()).map(({ id }) => id),
  );
  // The count of failed files is awaited separately, so "erased" isn't noted before it is known.
  if ((await failedFiles) > 0) throw new Error("a file could not be deleted");
  await noteStep("erased", number);
}

/**
 * The number is that of the newest note when the save begins; one sent meanwhile isn't promised to
 * be in it. A failed save answers false, which is turned into an error here so that `run` fails
 * too.
 */
async function save(newest: number): Promise<void> {
  await noteStep("saving", newest);
  if (!(await saveToFolder(await opened)))
    throw new Error(`the save failed: ${folderState.lastError()}, ${folderState.lastErrorDetail()}`);
  await noteStep("saved", newest);
}

/**
 * Serves the device and the folder alike: only `payloadOf` differs, and it answers undefined where
 * it finds no file.
 */
async function notesOf(
  { tables }: PortableSnapshot,
  payloadOf: (source: AttachmentSource) => Promise<Blob | undefined>,
): Promise<FoundNote[]> {
  async function check(number: number, assetId: unknown) {
    const place = parseStorageKey(String(tables.assets.find(({ id }) => id === assetId)?.storage_key));
    const payload = place && (await payloadOf({ kind: place.source, id: place.id }));
    if (!payload) return "missing";
    const found = new Uint8Array(await payload.arrayBuffer());
    const wanted = filesOf(number)[place.source === "media" ? "photo" : "document"];
    // The length has to be compared as well, since a file that was cut short would match in every
    // byte it still has.
    return found.length === wanted.length && found.every((byte, at) => byte === wanted[at])
      ? "whole"
      : "wrong";
  }
  const notes: FoundNote[] = [];
  for (const { id, text } of liveRows(tables).messages) {
    const links = tables.message_assets.filter(({ message_id }) => message_id === id);
    const number = Number(text);
    notes.push({ number, files: await Promise.all(links.map(({ asset_id }) => check(number, asset_id))) });
  }
  return notes.sort((a, b) => a.number - b.number);
}

const pageUnderTest = {
  async connect() {
    await opened;
    await connectFolder((await pickFolder()) as FileSystemDirectoryHandle, null);
  },

  /** The notes on the device and in the folder, just as the last kill has left them. */
  async look() {
    const snapshot = await (await opened).portable.exportSnapshot();
    const folder = createDeviceFolderAdapter((await openFolder()) as FileSystemDirectoryHandle);
    const load = await loadFolder(folder, { localUserId: "reader", now: 0 });
    if (!load) throw new Error("the folder holds no copy");
    const inFolder = async (source: AttachmentSource) => {
      const found = load.attachments.find(({ id }) => id === source.id);
      return found && folder.copyOut(found.path);
    };
    return {
      device: await notesOf(snapshot, async (each) => (await readLocalAttachment(fileSystem, each))?.payload),
      folder: await notesOf(load.snapshot, inFolder),
      source: load.source,
    };
  },

  /** Writes up to the note `last`, with the start's maintenance and one save after another beside it. */
  async run(first: number, last: number) {
    // Moves only when a note has been sent, and is shared by the writer and the saver. From
    // `first` 1 it starts at 0.
    let newest = first - 1;
    async function write() {
      // Catches up on an erasure that a kill has cut off, before anything new is sent.
      await eraseUpTo(newest - NOTES_KEPT);
      // `newest` goes up before the erasure that follows a note. After note 4 the limit is 4 - 3 =
      // 1, so note 1 goes and 2, 3 and 4 stay.
      for (; newest < last; await eraseUpTo(++newest - NOTES_KEPT)) await send(newest + 1);
    }
    async function keepSaving() {
      while (newest < last) await save(newest);
    }
    await Promise.all([runStartUpMaintenance(await opened, assetKeeping), write(), keepSaving()]);
    // The last save beside the writer may have begun before the last note was sent, so one more
    // follows when all is written.
    await save(newest);
  },
};

declare global {
  var killableFiles: typeof pageUnderTest;
  // Not defined by this page: whoever drives it has to provide it before `run` is called.
  function noteStep(step: Step, number: number): Promise<void>;
}

globalThis.killableFiles = pageUnderTest;
