/*
 * Lists a folder tree made of plain objects and checks that dates alone set the order, across
 * subfolders and behind a flood of unwanted names.
 */
import { expect, test } from "vitest";
import { listFolderFiles } from "./folderFiles";

const file = (lastModified: number) => ({ kind: "file", getFile: async () => ({ lastModified }) });
const folder = (entries: Record<string, object>) =>
  ({
    kind: "directory",
    async *entries() {
      for (const [name, entry] of Object.entries(entries)) yield [name, { name, ...entry }];
    },
  }) as unknown as FileSystemDirectoryHandle;

test("the newest wanted files come first, however many others the disk lists before them", async () => {
  // These are dated later than every photo, so a single one that passed the name filter would come
  // first. Their keys aren't integers, so they keep their place before the photos.
  const sidecars = Array.from({ length: 50_001 }, (_, index) => [`${index}.xmp`, file(9)]);
  const photos = { "old.jpg": file(1), sub: folder({ "new.jpg": file(3) }), "next.jpg": file(2) };
  // The hidden file is the newest photo by date, so it would lead the list if it weren't skipped.
  const root = folder({ ...Object.fromEntries(sidecars), ...photos, ".hidden.jpg": file(4) });
  const isPhoto = (name: string) => name.endsWith(".jpg");
  const listed = await listFolderFiles(root, isPhoto, () => true);
  expect(listed.map(({ path }) => path)).toEqual(["sub/new.jpg", "next.jpg", "old.jpg"]);
});
