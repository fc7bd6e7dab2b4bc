/*
 * Checks that a notebook opened in benchmark mode keeps its hands off what belongs to the ordinary
 * notebook: its imported files, its folder connection and its journal of drafts. The mode is
 * switched on by a stored flag that is set while the key-value store is being mocked. Files and
 * stored values are fakes shared by the whole file, and each opening gets a database from the test
 * helper.
 */
import { createHash } from "node:crypto";
import { expect, test, vi } from "vitest";
import { assetKeeping } from "@/media/assetKeeping";
import { createLocalDocumentStorage, importWanted } from "@/media/import/importStore";
import { registerCandidate } from "@/media/import/registerImport";
import { storedValues } from "@/platform/fakes/keyValue";
import { fileSystem, holdFile } from "@/platform/files/pageFiles";
import { draftJournal } from "@/platform/storage/draftJournal";
import { importsRootDirectory } from "@/platform/storage/storageDirectories";
import { openSqliteOrvellineDatabase } from "@/repositories/client";
import { runStartUpMaintenance } from "@/shell/maintenance";
import { openNotebook, resetNotebook } from "@/shell/openNotebook";
import { withCopyWorker } from "@/storage/folderCopy/copyWorker";
import { forgetFolder } from "@/storage/folderCopy/folderAccess";
import { isFolderConnected } from "@/storage/folderCopy/folderState";
import { saveToFolder } from "@/storage/folderCopy/save";
import { openRemoteDatabase } from "@/testing/remoteDatabase";

vi.mock("@/platform/files/pageFiles", () => import("@/platform/fakes/pageFiles"));
// Vitest lifts these mocks above the imports, and the flag is set inside the factory, so it is
// already there for whichever module reads the store first.
vi.mock("@/platform/storage/keyValue", async () => {
  const fake = await import("@/platform/fakes/keyValue");
  fake.storedValues.set("orvelline.development.timelineBenchmark", "1");
  return fake;
});
// With spy, the exports keep their real behaviour but become mocks, so that the opening alone can
// be replaced below.
vi.mock("@/repositories/remote", { spy: true });
vi.mock("@/shell/developmentHandle", () => ({ exposeForDevelopment() {} }));
vi.mock("@/platform/appUpdate", () => ({ askToKeepData() {} }));

const open = vi.mocked(openSqliteOrvellineDatabase);
// The replacement ignores its arguments, but the mock still records them, and the last test reads
// the database's name from there.
open.mockImplementation(async () => (await openRemoteDatabase()).db);

test("collecting an attachment leaves the notebook's file of the same bytes", async () => {
  const { db } = await openNotebook();
  const id = crypto.randomUUID();
  // Plants a document as an import of the ordinary notebook would have left it: a payload and a
  // receipt whose size and fingerprint match the five bytes of "lease".
  const kept = `${importsRootDirectory()}/documents/${id}`;
  const fingerprint = createHash("md5").update("lease").digest("hex");
  const fields = { id, displayName: "a.txt", mimeType: "text/plain", size: 5, importedAt: 1, fingerprint };
  await fileSystem.write(`${kept}/payload`, "lease");
  await fileSystem.write(
    `${kept}/receipt.json`,
    JSON.stringify({ version: 1, kind: "local-document-import", ...fields }),
  );

  const imports = createLocalDocumentStorage();
  await imports.recover();
  const uri = holdFile(new Blob(["lease"]), "a.txt");
  // The same five bytes are imported a second time. Had the import reused the planted file, both
  // paths would be one and the two expectations at the end could not hold together.
  const attached = await importWanted(imports, { uri, name: "a.txt", mimeType: "text/plain" });
  await registerCandidate(db.assets, "documents", { ...attached, importedAt: 1 });

  // No message uses the registered candidate, so maintenance may collect it. It must take this
  // copy and leave the planted one.
  await runStartUpMaintenance(db, assetKeeping);
  expect(await fileSystem.exists(attached.localUri)).toBe(false);
  expect(await fileSystem.exists(`${kept}/payload`)).toBe(true);
});

test("there is no copy, and the notebook stays connected to its folder", async () => {
  const { db } = await openNotebook();
  const connection = { mode: "local", folderUri: "folder:Orvelline", folderBookmark: "kept" };
  for (const [key, value] of Object.entries(connection)) storedValues.set(`orvelline.storage.${key}`, value);
  // A copy of the map, taken after the connection is stored. Comparing the live map with itself
  // would prove nothing.
  const before = new Map(storedValues);

  expect([isFolderConnected(), await saveToFolder(db)]).toEqual([false, false]);
  await expect(withCopyWorker((run) => run("openCopy", new Blob()))).rejects.toThrow("has no copy");
  // Even an explicit request to forget the folder must leave the stored connection alone, since it
  // is the ordinary notebook's.
  forgetFolder();
  expect(storedValues).toEqual(before);
});

test("the journal of drafts is neither replayed nor written", async () => {
  // The spies still call through, so a forbidden access would run as usual and be counted.
  const touched = (["conversationIds", "read", "write", "remove"] as const).map((name) =>
    vi.spyOn(draftJournal, name),
  );
  // The earlier tests have opened the notebook already. The reset comes after the spies are set,
  // so that the new opening, where drafts could be replayed, is watched as well.
  resetNotebook();
  const { db, composerDrafts } = await openNotebook();
  expect(open.mock.lastCall?.[0]).toBe("orvelline-timeline-benchmark.db");
  const session = composerDrafts.session((await db.conversations.createConversation({})).id);
  await session.ready();
  session.setText("unsent");
  // Flushing forces out whatever is pending for the unsent text; without it the journal could look
  // untouched merely because nothing had been written yet.
  await composerDrafts.flushAll();
  for (const member of touched) expect(member).not.toHaveBeenCalled();
});
