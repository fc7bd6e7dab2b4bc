/*
 * Runs settleCutRestore and restoreFromFolder against a test database, with page loading, stored
 * settings and file recovery mocked. A restore that was cut off is set up by writing its marks
 * into folderState and then calling settleCutRestore as a new start would. The tests share
 * folderState, the current alert and the loadHome mock, so what one leaves behind reaches the
 * next.
 */
import { expect, test, vi } from "vitest";
import { cancelAlert, currentAlert } from "@/platform/alert";
import { loadHome } from "@/platform/worker/owner";
import { openTestDatabase } from "@/testing/database";
import type { RunJob } from "./copyWorker";
import { folderState, isFolderConnected } from "./folderState";
import { restoreFromFolder, settleCutRestore } from "./restore";

vi.mock("@/platform/worker/owner", () => ({ loadHome: vi.fn() }));
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("@/platform/storage/indexedStore", () => ({
  indexedStore: () => async () => ({ name: "Orvelline" }),
}));
vi.mock("@/media/import/importStore", () => ({
  createLocalImportStorage: () => ({ recover: async () => ({ candidates: [{ mimeType: "text/plain" }] }) }),
}));

// Before any restore has succeeded: that holds all removals until the page is gone.
test("a cut restore is told once, and the files that it left get their rows when the disk has room again", async () => {
  // This id differs from the database's own, so the commit counts as never made.
  const { db } = await openTestDatabase();
  folderState.setRestoredOwner("the notebook that never came");
  folderState.setRestoring(true);
  const registerAsset = vi.fn().mockRejectedValueOnce(new Error("full"));
  const start = () => settleCutRestore({ ...db, assets: { ...db.assets, registerAsset } });
  await expect(start()).rejects.toThrow("full");
  const told = currentAlert.getSnapshot();
  if (told) cancelAlert(told);

  for (let starts = 0; starts < 2; starts++) await start();
  expect([told?.message, currentAlert.getSnapshot()]).toEqual([expect.stringContaining("Couldn’t"), null]);
  // The first start fails at its first call. The second registers one candidate for each of two
  // sources, which makes 1 + 2 = 3. The third finds filesLeft cleared and registers nothing.
  expect(registerAsset).toHaveBeenCalledTimes(3);
});

test("a restore whose page ended right after the commit still goes on saving to its folder", async () => {
  const { db } = await openTestDatabase();
  folderState.setRestoredMs(7);
  folderState.setLastZip(5);
  folderState.setRestoredOwner(await db.portable.ownerId());
  folderState.setRestoring(true);
  await settleCutRestore(db);
  expect([isFolderConnected(), folderState.lastSavedMs(), folderState.isRestoring()]).toEqual([
    true,
    7,
    false,
  ]);
  // That zip held the blank notebook.
  expect(folderState.lastZipMs()).toBeNull();
  expect(loadHome).toHaveBeenCalledOnce();
});

// The question is answered with yes only while the screen is free, so a hold set too early would
// decline and leave the list empty. The source is a Blob, so no folder gets connected and
// "takeOver" never appears among the steps.
test.each([
  ["fails", "torn", ["bringIn held", "undo held", "free"]],
  ["succeeds", null, ["bringIn held", "removeReleased held", "loadHome held", "held"]],
])("nothing can be typed while a restore runs; when it %s", async (_, torn, expected) => {
  const { db } = await openTestDatabase();
  const snapshot = torn ?? JSON.stringify(await db.portable.exportSnapshot());
  const seen: string[] = [];
  const screen = () => (currentAlert.getSnapshot()?.holds ? "held" : "free");
  const note = (step: string) => void seen.push(`${step} ${screen()}`);
  vi.mocked(loadHome).mockImplementation(() => note("loadHome"));
  const run = (async (job: string) => {
    if (job === "openCopy") return { complete: true };
    note(job);
    return new Blob([snapshot]);
  }) as unknown as RunJob;

  await restoreFromFolder(db, run, new Blob(), async () => screen() === "free").catch(() => {});
  expect([...seen, screen()]).toEqual(expected);
});
