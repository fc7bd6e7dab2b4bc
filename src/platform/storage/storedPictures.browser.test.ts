/*
 * Uses the browser's real IndexedDB and replaces only the answer of `persisted`, first with false,
 * then with true, which also spares the question to the worker whether there is room.
 */
import { expect, test, vi } from "vitest";
import { storedPictures } from "./storedPictures";

const databases = async () => (await indexedDB.databases()).map(({ name }) => name);

test("scanned pages get a database only where the browser keeps it, and what no list names is removed", async () => {
  const persisted = vi.spyOn(navigator.storage, "persisted").mockResolvedValue(false);
  // With no ids noted this returns before it opens the database, which would create it.
  await storedPictures.removeAllBut([]);
  await expect(storedPictures.add("in a tab", new Blob())).rejects.toThrow();
  expect(await databases()).not.toContain("orvelline-scans");

  persisted.mockResolvedValue(true);
  for (const id of ["listed", "cut off"]) await storedPictures.add(id, new Blob([id]));
  await storedPictures.removeAllBut(["listed"]);
  expect(await (await storedPictures.read("listed")).text()).toBe("listed");
  await expect(storedPictures.read("cut off")).rejects.toThrow();
  await storedPictures.removeAllBut([]);
  await expect(storedPictures.read("listed")).rejects.toThrow();
  // The removals empty the store but leave the database, which would fail the check above in a
  // repeated run.
  indexedDB.deleteDatabase("orvelline-scans");
});
