/*
 * Checks the byte texts, the folding by kind, the shared loads and the clearing of caches. Files
 * live on a fake disk, while the usage test opens a database through a testing helper. The failure
 * cases use handmade sources, so no real cache has to break.
 */
import { afterEach, expect, test, vi } from "vitest";
import { fakeDisk, fileSystem } from "@/platform/fakes/pageFiles";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { type CacheSource, clearCaches, measureCaches } from "./caches";
import { formatBytes } from "./formatBytes";
import { foldAssetUsage, storageUsageData } from "./storageUsage";

// Vitest hoists these mocks above the imports, so the modules under test get the fakes from the
// start.
vi.mock("@/platform/files/pageFiles", () => import("@/platform/fakes/pageFiles"));
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
// The disk is shared by the tests in this file; leftovers would change the byte counts of the next
// one.
afterEach(() => fakeDisk.clear());

// Most pairs sit on both sides of a unit's limit. The unit is picked before rounding, so 1,048,575
// bytes are still KB and round up to 1,024. One byte below 100 MB keeps its decimal, and exactly
// 100 MB drops it.
test.each([
  [-1, "0 B"],
  [1023, "1023 B"],
  [1024, "1 KB"],
  [1536, "2 KB"],
  [1_048_575, "1,024 KB"],
  [1_048_576, "1.0 MB"],
  [104_857_599, "100.0 MB"],
  [104_857_600, "100 MB"],
  [1_073_741_823, "1,024 MB"],
  [1_073_741_824, "1.0 GB"],
  [2_684_354_560, "2.5 GB"],
  [1_572_864, "1,5 MB", "pt-BR"],
])("%i bytes read %s", (bytes, text, tag = "en") => {
  // The table is written with plain spaces for legibility, but the real text has a no-break space
  // before the unit.
  expect(formatBytes(bytes, tag)).toBe(text.replace(" ", "\u00a0"));
});

test("a GIF counts as a photo", () => {
  const rows = (["gif", "image", "video"] as const).map((kind) => ({ kind, count: 2, bytes: 10 }));
  expect(foldAssetUsage(rows)).toEqual({
    bytes: { photos: 20, videos: 10, files: 0 },
    counts: { photos: 4, videos: 2, files: 0 },
  });
});

test("loads that overlap share one measurement, and a failed one leaves the last value", async () => {
  const { db } = await openRemoteDatabase();
  await fileSystem.write("file:///cache/document-exports/a.md", "12345");
  // The second call comes before the first has settled, so both get the same promise and toBe can
  // compare identity.
  const [usage, same] = await Promise.all([storageUsageData.load(db), storageUsageData.load(db)]);
  expect(same).toBe(usage);
  expect(usage.app.database).toBeGreaterThan(4096);
  expect(usage).toMatchObject({ app: { photos: 0, temporary: 5 }, appTotal: usage.app.database + 5 });

  // Closing the database makes the next load reject, yet peek must still return the earlier
  // object.
  await db.close();
  await expect(storageUsageData.load(db)).rejects.toThrow();
  expect(storageUsageData.peek(db)).toBe(usage);
});

test("clearing empties the temporary folders and touches nothing else", async () => {
  // Near misses: one lies outside the cache, the other has a temporary folder's name but sits a
  // level too deep.
  const kept = [
    "file:///documents/orvelline/imports/media/1/payload",
    "file:///cache/other/document-exports",
  ];
  for (const uri of [...kept, "file:///cache/pasted-images/a.png"]) await fileSystem.write(uri, "123");
  expect(await clearCaches()).toMatchObject({ freed: 3, failed: [], after: { total: 0 } });
  expect(await fileSystem.sizes(kept)).toEqual([3, 3]);
});

test("a source that fails counts as empty and stops no other", async () => {
  // Source "a" uses this for measuring and clearing alike, so the clear mock is called just twice,
  // by "b" and "c".
  const fail = () => Promise.reject(new Error("broken"));
  const clear = vi.fn();
  const sources: CacheSource[] = [
    { id: "a", labelKey: "cacheImages", measure: fail, clear: fail },
    { id: "b", labelKey: "cacheImages", measure: () => Number.NaN, clear },
    { id: "c", labelKey: "cacheImages", measure: () => 7, clear },
  ];
  expect(await measureCaches(sources)).toEqual({ total: 7, bySource: { a: 0, b: 0, c: 7 } });
  expect([(await clearCaches(sources)).failed, clear.mock.calls.length]).toEqual([["a"], 2]);
});
