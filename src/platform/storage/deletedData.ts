import { nameOf } from "@/lib/errors";
import { listen, together } from "@/lib/listen";
import { failedCalls } from "../failures";
import { DATABASE_FOLDER } from "../files/addresses";
import { leavePrivateFiles, privateRoot } from "../files/privateRoot";
import { onSuspension } from "../worker/owner";

/** By then the browser has deleted all that it was told to. */
const CHECK_AFTER_MS = 1000;

async function firstFile(directory: FileSystemDirectoryHandle): Promise<FileSystemFileHandle | null> {
  for await (const entry of directory.values()) {
    const file = entry instanceof FileSystemFileHandle ? entry : await firstFile(entry);
    if (file) return file;
  }
  return null;
}

/** One of the database's files, which stay as long as the notebook. Their names are random: nobody makes them anew. */
const notebookFile = async () => firstFile(await (await privateRoot()).getDirectoryHandle(DATABASE_FOLDER));

/**
 * For an open notebook. Calls the listener once the browser has deleted what the site has stored, because somebody asked it
 * to or for want of room. In Chromium nothing fails then: the data worker goes on writing to its open files, which nobody
 * can open again. Firefox sends no event, but refuses the next write as on a full disk. Returns a function that ends it.
 */
export function onDataDeleted(listener: () => void): () => void {
  const end = new AbortController();
  const file = notebookFile().catch(() => null);
  // The usage is no sign: it counts what the worker writes to a deleted file. And nobody may look for the private files
  // anew, but a handle from before can be asked.
  const isGone = async () =>
    (await (await file)?.getFile().catch((error) => nameOf(error) === "NotFoundError")) === true;

  async function check(): Promise<void> {
    const comeBack = await leavePrivateFiles(end.signal);
    end.signal.addEventListener("abort", comeBack);
    await new Promise((resolve) => setTimeout(resolve, CHECK_AFTER_MS));
    if (!(await isGone())) comeBack();
    else if (!end.signal.aborted) listener();
  }
  // One check at a time: those that still wait when the watch ends reject.
  const checkNow = () => void check().catch(() => {});

  return together(
    listen<StorageEvent>(window, "storage", ({ key }) => key === null && checkNow()),
    listen(navigator.serviceWorker, "controllerchange", () => {
      if (!navigator.serviceWorker.controller) checkNow();
    }),
    failedCalls.subscribe(async () => (await isGone()) && checkNow()),
    // Another page may have the notebook then, with files of its own.
    onSuspension({ suspend: () => end.abort(), wake() {} }),
    () => end.abort(),
  );
}
