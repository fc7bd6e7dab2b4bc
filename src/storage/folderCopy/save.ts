import { diagnostics } from "@/diagnostics/diagnostics";
import { messageOf } from "@/lib/errors";
import { plainEqual } from "@/lib/plainEqual";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import type { DatabaseClient } from "@/repositories/client";
import { saveUnsentText } from "@/shell/boot/unsentText";
import { type RunJob, withCopyWorker } from "./copyWorker";
import type { WrittenFiles } from "./files/publish";
import { openFolder } from "./folderAccess";
import { type FolderError, folderState } from "./folderState";

type Source = Pick<DatabaseClient, "portable">;

let lastWritten: { root: FileSystemDirectoryHandle; files: WrittenFiles } | null = null;

async function saveOnce({ portable }: Source, run: RunJob): Promise<boolean> {
  const bookmark = folderState.bookmark();
  /** The outcome of a save isn't recorded for a folder that was forgotten meanwhile. */
  const isStillConnected = () => bookmark !== null && folderState.bookmark() === bookmark;
  function fail(code: FolderError, detail: string | null = null, lackedRoom = false): false {
    if (isStillConnected()) folderState.setLastError(code, detail, lackedRoom);
    return false;
  }

  const root = await openFolder();
  if (!root) return fail("unreachable");
  const writtenBefore = lastWritten?.root === root ? lastWritten.files : new Map();
  lastWritten = null;
  try {
    const { file, changes } = await portable.exportSnapshotFile();
    const saved = await run("saveToDirectory", root, file, await portable.ownerId(), writtenBefore);
    if (!saved) return fail("foreign");
    if (!isStillConnected()) return true;
    const { skipped, lackedRoom } = saved;
    lastWritten = { root, files: saved.written };
    folderState.setLastError(
      skipped.length > 0 ? "partial" : null,
      `${skipped.length}: ${skipped[0]}`,
      lackedRoom,
    );
    folderState.setLastSaved(saved.createdAtMs);
    folderState.setSavedChanges(changes);
    return true;
  } catch (error) {
    diagnostics.report("local_folder_save_failed", error);
    return fail("save_failed", messageOf(error), seemsOutOfRoom(error));
  }
}

let running: Promise<boolean> | null = null;

/**
 * Saves to the connected folder, and answers whether a generation was written; `folderState` has the rest.
 * Unsent text must be in the database by then. A call during a save shares it, unless that save misses a change:
 * then another follows. Never rejects.
 */
export async function saveToFolder(db: Source): Promise<boolean> {
  if (running) {
    const joined = await running;
    const changes = await db.portable.changeCounts().catch(() => null);
    if (joined && plainEqual(changes, folderState.savedChanges())) return true;
  }
  running ??= withCopyWorker((run) => saveOnce(db, run)).finally(() => {
    running = null;
  });
  return running;
}

function zipName(now: Date): string {
  const local = new Date(now.getTime() - now.getTimezoneOffset() * 60_000).toISOString();
  return `Orvelline ${local.slice(0, 10)} ${local.slice(11, 19).replaceAll(":", ".")}.zip`;
}

/** Makes a whole copy as one file, and names what was left out. */
export function writeZip({ portable }: Source): Promise<{ file: File; skipped: string[] }> {
  return withCopyWorker(async (run) => {
    await saveUnsentText();
    const { file } = await portable.exportSnapshotFile();
    const { zip, skipped } = await run("saveToZip", file, await portable.ownerId());
    return { file: new File([zip], zipName(new Date()), { type: "application/zip" }), skipped };
  });
}
