/*
 * Saves a sample notebook to a folder in memory or to a zip, harms or interrupts something,
 * restores it into another notebook and checks that the result is whole or still blank. Most tests
 * go through the local restore helper, which opens the copy and hands it to restoreCopy; one goes
 * through restoreFromFolder to include the wait for removals. Failures are injected by a strike
 * function that the folder and the disk call as they work. Each test builds its own notebooks, so
 * none depends on another's data.
 */
import { expect, test, vi } from "vitest";
import { liveRows } from "@/database/portable";
import { removeAssetFiles, settleMarks } from "@/media/files/assetCommit";
import { payloadUri, sourceDirectoryUri } from "@/media/files/assetPaths";
import { giveWay } from "@/platform/timers";
import { DataWorkerStoppedError } from "@/platform/worker/dataWorker";
import { type Asset, purgeTrashedConversations } from "@/repositories/client";
import { openNotebookToCopy } from "@/testing/copiedNotebook";
import { createMemoryFolder, failureAt, type MemoryFolder } from "@/testing/memoryFolder";
import type { FolderAdapter } from "./adapters/folderAdapter";
import { createZipFolder } from "./adapters/zipFolder";
import type { RunJob } from "./copyWorker";
import { MANIFEST, STATE, STATE_PREVIOUS } from "./files/layout";
import { openCopy } from "./files/openCopy";
import { rootOfZip } from "./findRoot";
import { restoreFromFolder } from "./restore";
import { restoreCopy } from "./restoreCopy";

// restoreFromFolder ends by calling loadHome, which must do nothing here because the test goes on
// checking after it.
vi.mock("@/platform/worker/owner", () => ({ loadHome() {} }));
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

type Notebook = Awaited<ReturnType<typeof openNotebookToCopy>>;

/** Saved twice: with one message, then with two, a background, and a conversation in the Recycle Bin. */
async function savedNotebook() {
  // The two saves leave a current state with two messages and a previous one with a single
  // message, so a message count tells which of them a restore has used. The binned conversation
  // counts in neither: a restore brings back live rows only.
  const source = await openNotebookToCopy({ title: "Trip" });
  const { db } = source;
  const folder = createMemoryFolder();
  const { fileId } = await source.send("The ticket", "ticket.txt");
  await source.save(folder.open());
  await source.send("Second");
  const background = await source.importFile("écran à fond.txt", "background.txt");
  await db.plan.setBackground(source.conversationId, background.assetId);
  const { id: conversationId } = await db.conversations.createConversation({ title: "Binned" });
  await db.sendMessage({ conversationId, text: "Binned" });
  await db.deleteConversations({ conversationIds: [conversationId] });
  await source.save(folder.open());
  return { source, folder, fileIds: [fileId, background.fileId] };
}

/**
 * Returns null when no copy is found. A test can pass other files than the target's own, such as a
 * disk that fails at a chosen operation.
 */
async function restore(folder: FolderAdapter, target: Notebook, files = target.files) {
  const copy = await openCopy(folder, files);
  if (copy) await restoreCopy(copy, target.db, () => [], "restored");
  return copy?.summary ?? null;
}

const tablesOf = async ({ db }: Notebook) => (await db.portable.exportSnapshot()).tables;
const storedFiles = ({ disk }: Notebook) => disk.pathsBelow(sourceDirectoryUri("documents"));

/**
 * toMatchObject wants arrays of equal length, so a missing or surplus row fails, while additional
 * fields within a row pass. The file contents are compared in the order of fileIds: the ticket,
 * then the background. A file that is gone reads as undefined and fails too.
 */
async function expectWhole(target: Notebook, { source, fileIds }: Awaited<ReturnType<typeof savedNotebook>>) {
  expect(await tablesOf(target)).toMatchObject(liveRows(await tablesOf(source)));
  const payloads = fileIds.map(async (id) => (await target.files.read(payloadUri("documents", id)))?.text());
  expect(await Promise.all(payloads)).toEqual(["ticket.txt", "background.txt"]);
}

test.each([false, true])(
  "a restore cut at any operation leaves the notebook blank or whole (killed: %s)",
  async (killed) => {
    const saved = await savedNotebook();
    let operation = 0;
    // Each round moves the failure one operation further, on a fresh target. The loop ends with
    // the first round in which the restore finished before the strike was due.
    for (; ; operation++) {
      const target = await openNotebookToCopy();
      const blank = await tablesOf(target);
      const { strike, hasStruck } = failureAt(operation, killed);
      // Folder and disk get the same strike, so one count runs through the operations of both. A
      // strike after the commit is merely reported: the summary still arrives, and the notebook
      // must be whole without a second attempt.
      const summary = await restore(saved.folder.open(strike), target, target.disk.start(strike)).catch(
        () => null,
      );
      if (!summary) {
        expect(await tablesOf(target)).toEqual(blank);
        const { ids } = await settleMarks(target.files, "documents");
        // After an ordinary failure, undo has run and nothing may be left to settle. After a kill,
        // undo couldn't do its work either, so leftovers are allowed, and the next restore has to
        // cope with them.
        if (!killed) expect(ids).toEqual([]);
        await restore(saved.folder.open(), target);
      }
      await expectWhole(target, saved);
      if (!hasStruck()) break;
    }
    // Guards against a strike that never hits: the loop would then end in its first round, with
    // operation at 0, and prove nothing.
    expect(operation).toBeGreaterThan(20);
  },
);

test("a restore right after an erasure waits until its files have gone, and brings them all back", async () => {
  const saved = await savedNotebook();
  const { db, files } = saved.source;
  await db.deleteConversations({ conversationIds: [saved.source.conversationId] });
  // By now the Recycle Bin holds both conversations. Both must be purged, or the notebook wouldn't
  // be blank and the restore would answer "notBlank".
  const binned = (await db.trash.listTrashedConversations()).map(({ id }) => id);
  async function deleteBytes({ storageKey }: Asset) {
    // Far longer than a restore takes to look for its files.
    for (let turn = 0; turn < 1000; turn++) await giveWay();
    await removeAssetFiles(files, "documents", storageKey.slice(2));
  }
  const { failedFiles } = await purgeTrashedConversations(
    { ...db, deleteBytes, inUseElsewhere: async () => [] },
    binned,
  );
  // The purge has returned while its files are still there, so the restore really starts in the
  // middle of the removal.
  expect(storedFiles(saved.source)).not.toEqual([]);

  const copy = (await openCopy(saved.folder.open(), files)) as Record<string, unknown>;
  // Plays the copy worker: each job name is looked up as a method of the opened copy, except
  // "openCopy", which answers with the summary at once. The empty Blob passed as the source is
  // therefore never read.
  const run = (async (job: string, ...given: unknown[]) =>
    job === "openCopy" ? copy.summary : (copy[job] as (...given: unknown[]) => unknown)(...given)) as RunJob;
  expect(await restoreFromFolder(db, run, new Blob(), async () => true)).toBe("restored");
  // The restored files have the same ids as the erased ones, so a removal that ran late would
  // delete what has just come back. Awaiting failedFiles makes sure that all removals are over
  // before the files are compared.
  expect(await failedFiles).toBe(0);
  await expectWhole(saved.source, saved);
});

test.each([false, true])(
  "a file whose removal was cut off at any operation comes back for good (can't be finished: %s)",
  async (fails) => {
    for (let operation = 0; ; operation++) {
      const saved = await savedNotebook();
      const { disk } = saved.source;
      const { strike, hasStruck } = failureAt(operation, true);
      // The removal dies at the chosen operation, and its error is swallowed as if the page had
      // ended there.
      await removeAssetFiles(disk.start(strike), "documents", saved.fileIds[0] as string).catch(() => {});
      // Starts the same disk again, with whatever the cut removal left on it. In the second
      // variant the first operation after this start fails, so the leftover removal can't be
      // finished at once.
      const files = disk.start(fails ? failureAt(0, false).strike : undefined);
      // A blank database is joined to the old notebook's disk, so the restore meets the
      // half-removed file under the id that it wants to bring back.
      const target = { ...(await openNotebookToCopy()), files };
      // Where nothing was left to finish, the restore itself has failed.
      await restore(saved.folder.open(), target).catch(() => restore(saved.folder.open(), target));
      // Settling once more after the restore must not carry out the old removal on the file that
      // came back.
      await settleMarks(files, "documents");
      await expectWhole(target, saved);
      if (!hasStruck()) break;
    }
  },
);

/**
 * The edit changes the parsed value in place, and what it returns is ignored. A path that isn't in
 * the folder makes JSON.parse throw on the empty text, so a mistyped path can't pass as harm done.
 */
const editJson =
  (path: string, edit: (value: ReturnType<typeof JSON.parse>) => unknown) =>
  ({ files }: MemoryFolder) => {
    const value = JSON.parse(files.get(path) ?? "");
    edit(value);
    files.set(path, JSON.stringify(value));
  };

// Taking 1 from createdAtMs parts the state from its manifest but leaves it newer than the
// previous state, so its two messages still come back, though the source reads "previous". With
// createdAtMs at 1 it is older than the previous state, whose single message is then used.
test.each<[string, (folder: MemoryFolder) => unknown, object]>([
  ["no harm", () => {}, { source: "state", complete: true, conversations: 1, messages: 2 }],
  ["an empty manifest", ({ files }) => files.set(MANIFEST, ""), { source: "state", complete: true }],
  [
    "a missing payload",
    ({ files, pathOf }) => files.delete(pathOf("ticket")),
    { source: "state", complete: false, missing: 1 },
  ],
  [
    "a short payload",
    ({ files, pathOf }) => files.set(pathOf("ticket"), "t"),
    { complete: false, missing: 1 },
  ],
  [
    "a bad receipt",
    ({ files, pathOf }) => files.set(pathOf("/documents/"), "{}"),
    { complete: false, missing: 1 },
  ],
  [
    "a torn state",
    ({ files }) => files.set(STATE, "{"),
    { source: "previous", complete: false, messages: 1, missing: 0 },
  ],
  [
    "a state older than its manifest",
    editJson(STATE, (state) => state.createdAtMs--),
    { source: "previous", complete: false, messages: 2 },
  ],
  [
    "a state older than the one before",
    editJson(STATE, (state) => Object.assign(state, { createdAtMs: 1 })),
    { source: "previous", messages: 1 },
  ],
  [
    "no state",
    ({ files }) => [STATE, STATE_PREVIOUS].map((path) => files.delete(path)),
    { source: "markdown", complete: false, messages: 2 },
  ],
])("a copy with %s", async (_what, harm, expected) => {
  const { folder } = await savedNotebook();
  harm(folder);
  const before = new Map(folder.files);
  const target = await openNotebookToCopy();
  const summary = await restore(folder.open(), target);
  expect(summary).toMatchObject(expected);
  expect((await tablesOf(target)).messages).toHaveLength(summary?.messages ?? 0);
  // Restoring must only read the folder, however damaged it is.
  expect(folder.files).toEqual(before);
});

// The false author_id is as long as a real id, so that nothing but the broken reference can be
// refused. That refusal comes from the database, after the files were brought in, so this case
// also shows that undo removes them.
test.each<[string, (folder: MemoryFolder) => unknown]>([
  ["unsafe path", editJson(MANIFEST, ({ attachments }) => Object.assign(attachments[0], { id: ".." }))],
  [
    "unsafe path",
    editJson(MANIFEST, ({ attachments }) => Object.assign(attachments[0], { path: "Attachments" })),
  ],
  [
    "unsafe path",
    editJson(MANIFEST, ({ attachments }) => Object.assign(attachments[0], { receipt: "../x.json" })),
  ],
  ["newer version", editJson(STATE, (state) => Object.assign(state, { schemaVersion: 99 }))],
  [
    "FOREIGN KEY",
    editJson(STATE, ({ tables }) =>
      Object.assign(tables.messages[0], { author_id: "x".repeat(tables.users[0].id.length) }),
    ),
  ],
])("a hostile copy fails with %j and changes nothing", async (message, harm) => {
  const { folder } = await savedNotebook();
  harm(folder);
  const target = await openNotebookToCopy();
  const blank = await tablesOf(target);
  await expect(restore(folder.open(), target)).rejects.toThrow(message);
  expect([await tablesOf(target), storedFiles(target)]).toEqual([blank, []]);
});

test("a folder that another device has saved to since it was loaded is not taken over", async () => {
  const { source, folder } = await savedNotebook();
  const copy = await openCopy(folder.open(), source.files);
  // This save comes after the copy was opened, so taking the folder over now would ignore what was
  // saved in between.
  await source.save(folder.open());
  await expect(copy?.takeOver("new-owner")).rejects.toThrow("folder changed");
});

async function zipOf(fill: (zip: FolderAdapter) => Promise<unknown>): Promise<Buffer<ArrayBuffer>> {
  const chunks: Uint8Array[] = [];
  const zip = createZipFolder((chunk) => chunks.push(chunk.slice()));
  await fill(zip);
  await zip.finish();
  return Buffer.concat(chunks);
}

async function restoreZip(bytes: Buffer<ArrayBuffer>, target: Notebook) {
  const folder = await rootOfZip(new Blob([bytes]));
  return folder && restore(folder, target);
}

// NFD splits "é" into a letter and a separate accent. The third zip has backslashes between its
// directories; latin1 maps each byte to one character, so swapping them keeps every length and
// offset, and the checksums cover contents, not names.
test("a zip comes back whole, also when a Mac packed it anew: under a top folder, with its accents apart", async () => {
  const saved = await savedNotebook();
  const repack = (zip: FolderAdapter) =>
    Promise.all(
      [...saved.folder.files].map(([path, text]) =>
        zip.writeText(`Old/Orvelline/${path.normalize("NFD")}`, text),
      ),
    );
  const repacked = await zipOf(repack);
  const withBackslashes = repacked
    .toString("latin1")
    .replace(/Old\/Orvelline\/[\w./]*\//g, (directory) => directory.replaceAll("/", "\\"));
  for (const bytes of [
    await zipOf((zip) => saved.source.save(zip)),
    repacked,
    Buffer.from(withBackslashes, "latin1"),
  ]) {
    const target = await openNotebookToCopy();
    await restoreZip(bytes, target);
    await expectWhole(target, saved);
  }
});

test("a zip tells each file's size before it, for programs that unpack while they read", async () => {
  const { source } = await savedNotebook();
  const bytes = await zipOf((zip) => source.save(zip));
  let at = 0;
  // Steps from one file header to the next: 30 fixed bytes, the name, the extra field and the
  // content. A 7-byte name without extra field and with 10 bytes of content moves on by 47. Were
  // the size at offset 18 left at zero, the walk would stop inside the content and the last check
  // would fail.
  while (bytes.toString("latin1", at, at + 4) === "PK\x03\x04")
    at += 30 + bytes.readUInt16LE(at + 26) + bytes.readUInt16LE(at + 28) + bytes.readUInt32LE(at + 18);
  // The table of contents follows the last file.
  expect(bytes.toString("latin1", at, at + 4)).toBe("PK\x01\x02");
});

/** The content of a test's file is its name, and follows it. */
const harmTicket = (zip: Buffer) => zip.write("T", zip.indexOf("ticket.txt", zip.indexOf("-ticket.txt") + 2));

// Each harm keeps the zip's length. The search for the ticket skips the match within its name, so
// the "T" lands on the content. The damaged state becomes "SScond", still valid JSON, so only its
// checksum gives it away. The 100 goes into the size field of the table of contents, 22 bytes
// before the name. This zip was saved once and has no previous state, so Markdown is the next
// source.
test.each<[string, (zip: Buffer) => unknown, object]>([
  ["a damaged file", harmTicket, { source: "state", missing: 1 }],
  ["a damaged state", (zip) => zip.write("S", zip.indexOf('"Second"') + 2), { source: "markdown" }],
  [
    "a state of another size than listed",
    (zip) => zip.writeUInt32LE(100, zip.lastIndexOf(STATE) - 22),
    { source: "markdown" },
  ],
])("a zip with %s gives back all else", async (_what, harm, expected) => {
  const { source } = await savedNotebook();
  const bytes = await zipOf((zip) => source.save(zip));
  harm(bytes);
  const target = await openNotebookToCopy();
  expect(await restoreZip(bytes, target)).toMatchObject({ ...expected, complete: false, messages: 2 });
  expect((await tablesOf(target)).messages).toHaveLength(2);
});

// The first harm turns the last "Conversations/" into "../versations/", equally long, so the rest
// of the zip stays readable. The second wipes the closing record, without which the table of
// contents can't be found.
test.each<[string, (zip: Buffer) => unknown]>([
  ["leaves its root", (zip) => zip.write("../", zip.lastIndexOf("Conversations/"))],
  ["is cut short", (zip) => zip.fill(0, zip.length - 30)],
])("a zip that %s changes nothing", async (_what, harm) => {
  const { source } = await savedNotebook();
  const bytes = await zipOf((zip) => source.save(zip));
  harm(bytes);
  const target = await openNotebookToCopy();
  const blank = await tablesOf(target);
  await expect(restoreZip(bytes, target)).rejects.toThrow();
  expect([await tablesOf(target), storedFiles(target)]).toEqual([blank, []]);
});

test("the files stay when the data worker stops before its answer, since it may have committed", async () => {
  const { folder } = await savedNotebook();
  const target = await openNotebookToCopy();
  const { portable } = target.db;
  const { restoreSnapshotFile } = portable;
  // The real function runs and commits before the rejection, as when a worker stops between its
  // commit and its answer. If restoreCopy then called undo, the committed rows would point to
  // files that are gone.
  portable.restoreSnapshotFile = (...given) =>
    restoreSnapshotFile(...given).then(() => Promise.reject(new DataWorkerStoppedError()));
  await expect(restore(folder.open(), target)).rejects.toThrow(DataWorkerStoppedError);
  expect(storedFiles(target)).not.toEqual([]);
});
