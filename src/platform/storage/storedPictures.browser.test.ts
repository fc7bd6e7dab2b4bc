import { expect, test, vi } from "vitest";
import { storedPictures } from "./storedPictures";

vi.mock("./roomLeft", () => ({ mayUseIndexedStores: async () => true }));

const databases = async () => (await indexedDB.databases()).map(({ name }) => name);

test("a notebook without scanned pages gets no database for them, and what no list names is removed", async () => {
  await storedPictures.removeAllBut([]);
  expect(await databases()).not.toContain("orvelline-scans");

  for (const id of ["listed", "cut off"]) await storedPictures.add(id, new Blob([id]));
  await storedPictures.removeAllBut(["listed"]);
  expect(await (await storedPictures.read("listed")).text()).toBe("listed");
  await expect(storedPictures.read("cut off")).rejects.toThrow();
  await storedPictures.removeAllBut([]);
  await expect(storedPictures.read("listed")).rejects.toThrow();
});
