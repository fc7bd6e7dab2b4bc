import { expect, test, vi } from "vitest";
import { photoLibrary } from "./photoLibrary";

const disk = vi.hoisted(() => {
  const handle = { kind: "file", name: "a.jpg", getFile: async () => disk.photo };
  async function* entries() {
    yield [handle.name, handle];
  }
  const folder = { entries, getFileHandle: async () => handle, isSameEntry: async () => true };
  return { folder, photo: new Blob() };
});
vi.mock("@/platform/capture/photoFolder", () => ({ keptPhotoFolder: async () => disk.folder }));

test("a photo that was replaced since it was listed isn't taken, but one that only has a new date is", async () => {
  const photo = (content: string, lastModified: number) => new File([content], "a.jpg", { lastModified });
  disk.photo = photo("old", 0);
  await photoLibrary.list();
  const [item] = (await photoLibrary.page(0)).assets;
  if (!item) throw new Error("no photo was listed");
  disk.photo = photo("old", 5);
  expect(await (await photoLibrary.file(item)).text()).toBe("old");
  disk.photo = photo("another", 5);
  await expect(photoLibrary.file(item)).rejects.toThrow("changed");
});
