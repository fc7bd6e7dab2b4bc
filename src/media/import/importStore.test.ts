/*
 * Tests the store for imported documents on a fake disk, from a single import up to recovery,
 * removal and restore. A new storage object stands for the next start of the app: it knows just
 * what the disk holds. Most checks compare the paths below the documents folder, so a forgotten
 * leftover fails them too. The crash tests repeat a piece of work and stop it one disk change
 * later each time.
 */
import { createHash } from "node:crypto";
import { beforeEach, describe, expect, test, vi } from "vitest";
import { fakeDisk, fileSystem, holdFile } from "@/platform/fakes/pageFiles";
import { fileUri } from "@/platform/files/addresses";
import type { FileSystem } from "@/platform/files/fileSystem";
import { openScene } from "@/testing/scenes";
import { assetKeeping } from "../assetKeeping";
import { removeAssetFiles, storeAssetFiles } from "../files/assetCommit";
import { assetDirectoryUri, sourceDirectoryUri } from "../files/assetPaths";
import type { ImportFile } from "./importOutcome";
import { createLocalDocumentStorage, createLocalImportStorage, importWanted } from "./importStore";
import { IMPORT_STORES } from "./receipts";
import { registerCandidate } from "./registerImport";

vi.mock("@/platform/files/pageFiles", () => import("@/platform/fakes/pageFiles"));

beforeEach(() => fakeDisk.clear());

const FOLDER = sourceDirectoryUri("documents");
const always = () => true;
/**
 * Directories are listed as well as files, which is why `whole` begins with the bare id.
 */
const stored = () => fakeDisk.pathsBelow(FOLDER).sort();
/**
 * The paths are in sorted order, as `stored` returns them.
 */
const whole = (id: string) => [id, `${id}/payload`, `${id}/receipt.json`];
const entryOf = (id: string, name: string) => fileUri(assetDirectoryUri("documents", id), name);
const textAt = async (uri: string) => (await fileSystem.read(uri))?.text();
/**
 * `read` is set after the spread, so reading always goes to the plain fake, whatever file system a
 * test passes in.
 */
const storeOn = (fs: FileSystem) =>
  createLocalImportStorage(IMPORT_STORES.documents, { ...fs, read: fileSystem.read });

/**
 * `more` comes last and may replace the address of the file that was just held, as the rows with a
 * missing source do.
 */
function note(content: BlobPart, more?: Partial<ImportFile>): ImportFile {
  return { uri: holdFile(new Blob([content]), "a.txt"), name: "a.txt", mimeType: "text/plain", ...more };
}

test("an import leaves its payload and receipt, and the same bytes again leave nothing", async () => {
  const { id, importedAt, localUri } = await importWanted(createLocalDocumentStorage(), note("hello"));
  const fingerprint = createHash("md5").update("hello").digest("hex");
  expect(await textAt(localUri)).toBe("hello");
  // The receipt is compared as text, so the order of its fields is checked too.
  expect(await textAt(entryOf(id, "receipt.json"))).toBe(
    `{"version":1,"kind":"local-document-import","id":"${id}","displayName":"a.txt","mimeType":"text/plain","size":5,"importedAt":${importedAt},"fingerprint":"${fingerprint}"}`,
  );

  // This storage has no memory of the first import; it can know the duplicate only from the
  // receipt on the disk.
  const nextStart = createLocalDocumentStorage();
  expect(await nextStart.recover()).toMatchObject({ candidates: [{ id }], interrupted: false });
  expect(await nextStart.import(note("hello"), always)).toMatchObject({
    status: "duplicate",
    candidate: { id },
  });
  expect(stored()).toEqual(whole(id));

  // As if two files had one digest.
  await fileSystem.write(localUri, "jello");
  expect((await nextStart.import(note("hello"), always)).status).toBe("ready");
  expect(fakeDisk.removedWithBytes).toBe(0);
});

test("a file of exactly the limit passes, copied piece by piece", async () => {
  // The values repeat every 251 bytes, a prime, so pieces of a usual size such as a power of two
  // differ from one another. A piece that is lost or swapped would change the digest.
  const bytes = Uint8Array.from({ length: 2_500_000 }, (_, index) => index % 251);
  const storage = createLocalImportStorage({ ...IMPORT_STORES.documents, maxBytes: bytes.length });
  const { id } = await importWanted(storage, note(bytes));
  expect(await textAt(entryOf(id, "receipt.json"))).toContain(createHash("md5").update(bytes).digest("hex"));
  // One byte more, 2,500,001 in all, is too much. `note` declares no size, so the store has to
  // find this out from the file itself.
  await expect(storage.import(note(new Blob([bytes, "!"])), always)).rejects.toMatchObject({
    code: "too_large",
  });
});

// The file of 200 bytes is held while this table is built, before any `beforeEach`, so the row
// relies on held files outlasting `fakeDisk.clear`.
test.each([
  ["a refused name", { name: "a.exe" }, { code: "invalid_file" }],
  ["another size than declared", { size: 4 }, { code: "invalid_file" }],
  ["a name that no receipt can hold", { name: `${"a".repeat(5000)}.txt` }, { code: "invalid_file" }],
  ["a missing source", { uri: "file:///cache/gone.txt" }, { code: "copy_failed" }],
  ["a source outside the app's files", { uri: "file:///cache/../orvelline.db" }, { code: "copy_failed" }],
  ["no room for the payload", { uri: note("x".repeat(200)).uri }, { name: "QuotaExceededError" }],
  ["no room for the receipt", {}, { name: "QuotaExceededError" }],
])("%s fails and leaves nothing", async (_, more, failure) => {
  // The five bytes of "hello" fit into 100, but its receipt doesn't: the id and the fingerprint
  // alone take 68 characters. So the last row fails after the payload was written, which then has
  // to go again.
  fakeDisk.capacity = 100;
  await expect(createLocalDocumentStorage().import(note("hello", more), always)).rejects.toMatchObject(
    failure,
  );
  expect(stored()).toEqual([]);
});

test("a caller that has gone gets nothing, and only a commit stays", async () => {
  const storage = createLocalDocumentStorage();
  expect(await storage.import(note("a"), () => false)).toEqual({ status: "stale" });
  expect(stored()).toEqual([]);
  // Turns false as soon as a receipt lies in a directory whose name doesn't begin with a dot. A
  // receipt below ".pending-" doesn't count, so the caller leaves just when the import has been
  // committed.
  const untilCommitted = () => !stored().some((path) => /^[^.].*receipt/.test(path));
  expect(await storage.import(note("a"), untilCommitted)).toMatchObject({
    status: "stale",
    abandoned: { size: 1 },
  });
  // The abandoned import is still on the disk, so the same bytes find it.
  expect((await storage.import(note("a"), always)).status).toBe("duplicate");
});

describe("recovery", () => {
  // Each row damages one file of a good import; null means that the file is removed. The padded
  // receipt is still valid JSON, since spaces may follow it, so its length alone must rule it out.
  // The fingerprint is the only run of 32 word characters, as hyphens divide the id.
  test.each<[string, string, (text: string) => string | null]>([
    ["no receipt", "receipt.json", () => null],
    ["an unparsable receipt", "receipt.json", (text) => text.slice(1)],
    ["a receipt of 4,097 bytes", "receipt.json", (text) => text.padEnd(4097)],
    ["another id", "receipt.json", (text) => text.replace(/"id":"./, '"id":"x')],
    ["the other kind", "receipt.json", (text) => text.replace("document", "media")],
    [
      "an upper-case fingerprint",
      "receipt.json",
      (text) => text.replace(/\w{32}/, (md5) => md5.toUpperCase()),
    ],
    ["a payload of another size", "payload", (text) => `${text}!`],
  ])("passes over a directory with %s, and keeps it", async (_, name, damage) => {
    const first = createLocalDocumentStorage();
    // The second import shows that one bad directory doesn't hide its neighbours.
    const [bad, good] = [await importWanted(first, note("hello")), await importWanted(first, note("good"))];
    const uri = entryOf(bad.id, name);
    const damaged = damage((await textAt(uri)) ?? "");
    await (damaged === null ? fileSystem.remove(uri) : fileSystem.write(uri, damaged));
    const before = stored();

    const storage = createLocalDocumentStorage();
    expect(await storage.recover()).toEqual({ candidates: [good], interrupted: false });
    expect(stored()).toEqual(before);
    // These are the bytes of the damaged import. Its receipt no longer counts, so they are stored
    // anew and not taken for a duplicate.
    expect((await storage.import(note("hello"), always)).status).toBe("ready");
  });

  test("passes over a file that the disk can't read", async () => {
    const first = createLocalDocumentStorage();
    const [bad, good] = [await importWanted(first, note("hello")), await importWanted(first, note("good"))];
    const storage = storeOn({
      ...fileSystem,
      // The whole call rejects when the bad receipt is among those asked for, so recovery must
      // still find the good one if both were asked for together.
      readTexts: async (uris, maxBytes) =>
        uris.includes(entryOf(bad.id, "receipt.json"))
          ? Promise.reject(new DOMException("", "NotReadableError"))
          : fileSystem.readTexts(uris, maxBytes),
    });
    expect(await storage.recover()).toEqual({ candidates: [good], interrupted: false });
  });

  test("leaves alone what isn't the store's", async () => {
    // Neither name is one that the store gives: its directories are named by an id, or by
    // ".pending-" and an id. The next line tries the reverse, a fitting name on something that
    // isn't a directory.
    for (const name of [".pending-x", "other"]) await fileSystem.makeDirectory(fileUri(FOLDER, name));
    await fileSystem.write(fileUri(FOLDER, crypto.randomUUID()), "a plain file");
    expect(await createLocalDocumentStorage().recover()).toEqual({ candidates: [], interrupted: false });
    expect(stored()).toHaveLength(3);
  });

  test("disturbs no import or removal that runs meanwhile", async () => {
    let running = true;
    const work = (async () => {
      for (const text of ["a", "b", "c"]) {
        const { id, localUri } = await importWanted(createLocalDocumentStorage(), note(text));
        expect(await textAt(localUri)).toBe(text);
        await removeAssetFiles(fileSystem, "documents", id);
      }
    })().finally(() => {
      // Set in `finally`, so that a failed import ends the loop below as well; its error then
      // comes out at `await work`.
      running = false;
    });
    while (running) {
      const recoveries = [1, 2, 3].map(() => createLocalDocumentStorage().recover());
      // An interrupted import reported here would mean that recovery took the half-written
      // directory of a running import for a leftover.
      for (const { interrupted } of await Promise.all(recoveries)) expect(interrupted).toBe(false);
      // Gives the event loop a turn, so that the imports get on between two rounds.
      await new Promise(setImmediate);
    }
    await work;
    expect(stored()).toEqual([]);
  });
});

/** Runs the work on a fresh disk again and again, and each time kills it one change of the disk later. */
async function stopAfterEachChange(
  prepare: () => Promise<(fs: FileSystem) => Promise<unknown>>,
  check: () => Promise<void>,
): Promise<number> {
  // Work of six changes is stopped in the rounds 0 to 5. In round 6 it makes its six changes
  // undisturbed, `changes <= allowed` holds, and 6 is returned.
  for (let allowed = 0; ; allowed++) {
    fakeDisk.clear();
    // Prepared before the counting starts, so the changes that set the scene are neither counted
    // nor stopped.
    const work = await prepare();
    let changes = 0;
    const dying = fakeDisk.start(() => {
      // The count goes on rising, so every later change fails too. Clean-up code in the work gets
      // nothing done, just as after a real crash.
      if (++changes > allowed) throw new Error("killed");
    });
    await work(dying).catch(() => {});
    await check();
    if (changes <= allowed) return allowed;
  }
}

describe("stopped after any single change of the disk, the asset is whole or gone", () => {
  async function nextStart() {
    const storage = createLocalDocumentStorage();
    const { candidates, interrupted } = await storage.recover();
    // Whatever is on the disk must belong to a recovered asset. Thumbnails are left out, because a
    // stopped removal or restore may or may not have kept one.
    expect(stored().filter((path) => !path.endsWith("thumb.jpg"))).toEqual(
      candidates.flatMap(({ id }) => whole(id)),
    );
    for (const { localUri } of candidates) expect(await textAt(localUri)).toBe("hello");
    // A stopped run must not block the store either: a new file still goes in.
    expect((await storage.import(note("next"), always)).status).toBe("ready");
    return `${candidates.length === 1 ? "whole" : "gone"}${interrupted ? ", interrupted" : ""}`;
  }

  async function endings(prepare: Parameters<typeof stopAfterEachChange>[0]) {
    const seen = new Set<string>();
    // A harness that stopped nothing would end at once with 0 and prove nothing, so more than five
    // changes are demanded.
    expect(await stopAfterEachChange(prepare, async () => void seen.add(await nextStart()))).toBeGreaterThan(
      5,
    );
    // A set keeps the order of insertion, so the tests below also check which ending comes first
    // as the work gets further.
    return [...seen];
  }

  async function withThumbnail() {
    const { id } = await importWanted(createLocalDocumentStorage(), note("hello"));
    await fileSystem.write(entryOf(id, "thumb.jpg"), "small");
    return id;
  }

  test.each([false, true])("an import, where the browser refuses to move files: %s", async (refusesMoves) => {
    const importing = async () => {
      // Set while preparing, because that happens after the disk was cleared for the round.
      Object.assign(fakeDisk, { refusesMoves });
      return (fs: FileSystem) => storeOn(fs).import(note("hello"), always);
    };
    expect(await endings(importing)).toEqual(["gone", "gone, interrupted", "whole"]);
  });

  test("a removal", async () => {
    const removing = async () => {
      const id = await withThumbnail();
      return (fs: FileSystem) => removeAssetFiles(fs, "documents", id);
    };
    // No ending is "interrupted": a removal that was cut short isn't reported as a broken import.
    expect(await endings(removing)).toEqual(["whole", "gone"]);
    // Every start finishes it, also one in which nothing is imported.
    await stopAfterEachChange(removing, async () => {
      await assetKeeping.clearLeftovers();
      // Either nothing is left, or all four entries: the directory, the payload, the receipt and
      // the thumbnail.
      expect([0, 4]).toContain(stored().length);
    });
  });

  test("a restore over the same id", async () => {
    const restoring = async () => {
      const id = await withThumbnail();
      const receipt = (await textAt(entryOf(id, "receipt.json"))) ?? "";
      return (fs: FileSystem) => storeAssetFiles(fs, "documents", id, new Blob(["hello"]), receipt);
    };
    // Stopped early, the old asset is still there; stopped later, it is gone. The finished restore
    // is whole again, which the set has seen already.
    expect(await endings(restoring)).toEqual(["whole", "gone"]);
  });
});

test("a full disk can be emptied", async () => {
  const { id } = await importWanted(createLocalDocumentStorage(), note("hello"));
  // Not one byte is free now, so the removal must manage without writing anything that takes room.
  fakeDisk.capacity = fakeDisk.usedBytes();
  await removeAssetFiles(fileSystem, "documents", id);
  expect(stored()).toEqual([]);
});

test("what a full disk has refused keeps no later import out, and is no interrupted one", async () => {
  const fillingUp = storeOn({
    ...fileSystem,
    // Fails in the middle of the import and leaves the disk full for whatever the store tries
    // next.
    async copyWithDigest() {
      fakeDisk.capacity = 0;
      throw new DOMException("full", "QuotaExceededError");
    },
  });
  await expect(fillingUp.import(note("hello"), always)).rejects.toThrow("full");
  expect(stored()).toEqual([expect.stringMatching(/^\.pending-/)]);
  const storage = createLocalDocumentStorage();
  // The leftover is still there, but it comes from a refusal and not from a crash, so it isn't
  // reported as interrupted.
  expect(await storage.recover()).toEqual({ candidates: [], interrupted: false });
  await expect(storage.import(note("hello"), always)).rejects.toMatchObject({ name: "QuotaExceededError" });

  fakeDisk.capacity = Number.POSITIVE_INFINITY;
  // With room again, the next recovery clears the leftover away.
  expect(await createLocalDocumentStorage().recover()).toEqual({ candidates: [], interrupted: false });
  expect(stored()).toEqual([]);
});

test("a duplicate is the earlier asset, unless that is collected already", async () => {
  const { db } = await openScene();
  const storage = createLocalDocumentStorage();
  const attach = async () =>
    registerCandidate(db.assets, "documents", await importWanted(storage, note("hello")));
  const first = await attach();
  // The second import is a duplicate, and registering its candidate gives back the same asset.
  expect(await attach()).toEqual(first);

  await db.assets.collectOrphans(Date.now() + 1);
  const second = await attach();
  expect(second.id).not.toBe(first.id);
  expect(await db.assets.getAsset(second.id)).toEqual(second);
  // Without its first two characters, the storage key is the id that names the directory. The
  // files of the collected asset are gone.
  expect(stored()).toEqual(whole(second.storageKey.slice(2)));
});
