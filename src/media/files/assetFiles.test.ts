/*
 * Runs the asset functions against a fake disk and checks the results by address, file name and
 * byte count. The deletion test depends on its order of calls, because a failed look-up is
 * remembered and changes what `assetUri` answers next. The byte counts hold only while nothing
 * else lies on the disk.
 */
import { expect, test, vi } from "vitest";
import { fakeDisk, fileSystem, readFile } from "@/platform/fakes/pageFiles";
import { CACHE_URI, fileUri } from "@/platform/files/addresses";
import { openObjectUrl, peekObjectUrl } from "@/platform/files/objectUrls";
import { assetKeeping } from "../assetKeeping";
import { assetUri, checkedAssetUri, deleteAssetBytes, ensureNamedAssetFile } from "./assetFiles";
import { assetFileName } from "./assetNames";
import { parseStorageKey, payloadUri } from "./assetPaths";

// Vitest hoists this above the imports, so the code under test writes to the same fake disk that
// the tests read.
vi.mock("@/platform/files/pageFiles", () => import("@/platform/fakes/pageFiles"));

const ID = "0a1b2c3d-0000-4000-8000-000000000000";

test("only a source's prefix with a lower-case id is a storage key", () => {
  expect(parseStorageKey(`d-${ID}`)).toEqual({ source: "documents", id: ID });
  // Without the `m` flag `$` doesn't match before a final newline, so the last key fails too.
  for (const storageKey of [`m-${ID.toUpperCase()}`, `x-${ID}`, `m-${ID}0`, `m-${ID}\n`])
    expect(assetUri({ storageKey })).toBeNull();
});

// ".profile" without its ending would be empty, so it counts as having none and gains ".txt". In
// "Scan 12.05" the digits are no ending, as that takes a letter.
test.each([
  ["payload", "image/jpeg", "image", "Photo.jpg"],
  [" ", "video/QuickTime", "video", "Video.mov"],
  ["", "x/y", "file", "File"],
  ["..", "text/plain", "file", "File.txt"],
  ["a/b\\c", "text/plain", "file", "a_b_c.txt"],
  [".profile", "text/plain", "file", ".profile.txt"],
  ["clip.MOV", "video/mp4", "video", "clip.MOV"],
  ["Scan 12.05", "application/pdf", "file", "Scan 12.05.pdf"],
] as const)("%j of type %s is named", (displayName, mimeType, kind, name) => {
  expect(assetFileName({ displayName, mimeType, kind })).toBe(name);
});

test("a payload is read under its name without a copy, until it is deleted", async () => {
  const asset = {
    storageKey: `d-${ID}`,
    displayName: "50% #1",
    mimeType: "text/plain",
    kind: "file",
  } as const;
  const uri = payloadUri("documents", ID);
  // Evaluated left to right: a payload counts as there until the look-up in the middle fails.
  expect([assetUri(asset), await checkedAssetUri(asset), assetUri(asset)]).toEqual([uri, null, null]);

  await fileSystem.write(uri, "words");
  const named = await readFile((await ensureNamedAssetFile(asset)) ?? "");
  // Five bytes are those of "words" alone, so the named address has stored no second file.
  expect([named?.name, await named?.text(), fakeDisk.usedBytes()]).toEqual(["50% #1.txt", "words", 5]);

  await deleteAssetBytes(asset);
  await deleteAssetBytes(asset);
  expect([assetUri(asset), await ensureNamedAssetFile(asset), fakeDisk.usedBytes()]).toEqual([null, null, 0]);
});

test("an object URL is shared, runs no script, and ends when its file changes and nobody shows it", async () => {
  const uri = fileUri(CACHE_URI, "drawing.svg");
  await fileSystem.write(uri, "<svg/>");
  const [one, other] = [openObjectUrl(uri, "image/svg+xml"), openObjectUrl(uri, "image/svg+xml")];
  const url = (await one.url) ?? "";
  expect(await other.url).toBe(url);
  one.release();
  // A second release by the same holder must not use up the other's hold, which keeps the URL
  // readable below.
  one.release();
  await fileSystem.remove(CACHE_URI);
  expect(peekObjectUrl(uri, "image/svg+xml")).toBeUndefined();
  expect((await fetch(url)).headers.get("content-type")).toBe("application/octet-stream");
  other.release();
  await expect(one.url.then(() => fetch(url))).rejects.toThrow();
});

test("temporary files go when they are a day old", async () => {
  const now = vi.spyOn(Date, "now").mockReturnValue(0);
  await fileSystem.write(fileUri(CACHE_URI, "edits", "old"), "a");
  now.mockReturnValue(2);
  await fileSystem.write(fileUri(CACHE_URI, "edits", "new"), "a");
  // The ages are now 86,400,001 and 86,399,999 ms, one on either side of a day.
  now.mockReturnValue(86_400_001);
  await assetKeeping.clearLeftovers();
  now.mockRestore();
  expect(fakeDisk.pathsBelow(CACHE_URI)).toEqual(["edits", "edits/new"]);
});
