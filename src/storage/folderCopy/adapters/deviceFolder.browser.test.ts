import { expect, onTestFinished, test, vi } from "vitest";
import { createDeviceFolderAdapter } from "./deviceFolder";

test("a write that fails leaves an existing file as it was, and no new one", async () => {
  const disk = await navigator.storage.getDirectory();
  const root = await disk.getDirectoryHandle("device-folder", { create: true });
  onTestFinished(() => disk.removeEntry("device-folder", { recursive: true }));
  const folder = createDeviceFolderAdapter(root);
  await folder.writeText("Conversations/old.md", "old");

  const { write } = FileSystemWritableFileStream.prototype;
  vi.spyOn(FileSystemWritableFileStream.prototype, "write").mockImplementation(async function (
    this: FileSystemWritableFileStream,
  ) {
    await write.call(this, "ne");
    throw new DOMException("full", "QuotaExceededError");
  });
  onTestFinished(() => void vi.restoreAllMocks());
  for (const name of ["old", "new"])
    await expect(folder.writeText(`Conversations/${name}.md`, "new")).rejects.toThrow("full");
  expect(await folder.list("Conversations")).toEqual(["old.md"]);
  expect(await folder.readText("Conversations/old.md")).toBe("old");
});
