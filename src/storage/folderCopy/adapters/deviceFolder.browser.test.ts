/*
 * Runs the adapter on a real directory in the origin's private file system, so streams and name
 * lookups are the browser's own. Adapters remember what they have found, which is why a new one is
 * made wherever the directory has to be seen afresh.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { createDeviceFolderAdapter } from "./deviceFolder";

async function makeRoot(): Promise<FileSystemDirectoryHandle> {
  const disk = await navigator.storage.getDirectory();
  onTestFinished(() => disk.removeEntry("device-folder", { recursive: true }));
  return disk.getDirectoryHandle("device-folder", { create: true });
}

test("a write that fails leaves an existing file as it was, and no new one", async () => {
  const folder = createDeviceFolderAdapter(await makeRoot());
  await folder.writeText("Conversations/old.md", "old");

  // Taken before the spy is set, or the mock would call itself without end.
  const { write } = FileSystemWritableFileStream.prototype;
  vi.spyOn(FileSystemWritableFileStream.prototype, "write").mockImplementation(async function (
    this: FileSystemWritableFileStream,
  ) {
    // Part of the text does go into the stream before the failure, so "old" survives only if the
    // stream's content never replaces the file.
    await write.call(this, "ne");
    throw new DOMException("full", "QuotaExceededError");
  });
  onTestFinished(() => void vi.restoreAllMocks());
  for (const name of ["old", "new"])
    await expect(folder.writeText(`Conversations/${name}.md`, "new")).rejects.toThrow("full");
  expect(await folder.list("Conversations")).toEqual(["old.md"]);
  expect(await folder.readText("Conversations/old.md")).toBe("old");
});

/**
 * One name in two forms: "é" is a single code unit in the first, an "e" and a combining accent in
 * the second.
 */
const [JOINED, APART] = ["écran à 한.png".normalize("NFC"), "écran à 한.png".normalize("NFD")] as const;

test.each([
  [JOINED, APART],
  [APART, JOINED],
])(
  "a file is read, written and removed in the form of its name that another disk gave it",
  async (own, other) => {
    const root = await makeRoot();
    await createDeviceFolderAdapter(root).writeText(`Attachments/${other}`, "whole");
    // The adapter above listed the folder while it was still empty, and would not find the other
    // form.
    const folder = createDeviceFolderAdapter(root);
    expect(await folder.readText(`Attachments/${own}`)).toBe("whole");
    await folder.writeText(`Attachments/${own}`, "new");
    expect(await folder.list("Attachments")).toEqual([other]);
    expect(await folder.readText(`Attachments/${other}`)).toBe("new");
    await folder.remove(`Attachments/${own}`);
    expect(await folder.list("Attachments")).toEqual([]);
  },
);

test("two names that differ only in their form stay two files", async () => {
  const root = await makeRoot();
  // Made without the adapter, which would take the second name for the file that already exists
  // under the first.
  for (const name of [JOINED, APART])
    await (await (await root.getFileHandle(name, { create: true })).createWritable()).close();
  await createDeviceFolderAdapter(root).writeText(JOINED, "joined");
  await createDeviceFolderAdapter(root).remove(APART);
  const folder = createDeviceFolderAdapter(root);
  expect(await folder.readText(JOINED)).toBe("joined");
  expect((await Array.fromAsync(root.keys())).length).toBe(1);
});
