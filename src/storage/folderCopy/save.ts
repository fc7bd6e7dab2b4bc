import { diagnostics } from "@/diagnostics/diagnostics";
import { messageOf } from "@/lib/errors";
import { plainEqual } from "@/lib/plainEqual";
import { createStore, type Store } from "@/lib/store";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import type { DatabaseClient } from "@/repositories/client";
import { saveUnsentText } from "@/shell/boot/unsentText";
import { isDamage } from "@/shell/recovery/damagedNotebook";
import { type RunJob, withCopyWorker } from "./copyWorker";
import type { WrittenFiles } from "./files/publish";
import { openFolder } from "./folderAccess";
import { type FolderError, folderState } from "./folderState";

type Source = Pick<DatabaseClient, "portable">;

let lastWritten: { root: FileSystemDirectoryHandle; files: WrittenFiles } | null = null;

/** The outcome isn't recorded for a folder that was forgotten meanwhile. */
async function saveOnce(
  { portable }: Source,
  run: RunJob,
  isStillConnected: () => boolean,
): Promise<boolean> {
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
    // A backup or a cloud may have put another time's notebook or copy in the place of the last one.
    const isJustChosen = folderState.savedChanges() === null;
    const found = await run("copyIds", root);
    const copyId = await portable.claimCopy(found, isJustChosen).catch((error: unknown) => {
      // A full device can't note an id, and needs its copy most: it writes one without.
      if (!seemsOutOfRoom(error)) throw error;
      return undefined;
    });
    if (copyId === null) return fail("foreign");
    const ownerId = await portable.ownerId();
    const restoredMs = isJustChosen ? folderState.lastSavedMs() : null;
    const saved = await run("saveToDirectory", root, file, { ownerId, copyId, restoredMs, writtenBefore });
    if (!saved) return fail("foreign");
    if (!isStillConnected()) return true;
    const { skipped, refused, lackedRoom } = saved;
    lastWritten = { root, files: saved.written };
    const leftOut = refused ? "refused" : "partial";
    folderState.setLastError(
      skipped.length > 0 ? leftOut : null,
      `${skipped.length}: ${skipped[0]}`,
      lackedRoom,
    );
    folderState.setLastSaved(saved.createdAtMs);
    folderState.setSavedChanges(changes);
    return true;
  } catch (error) {
    if (isStillConnected()) diagnostics.report("local_folder_save_failed", error);
    return fail(isDamage(error) ? "damaged" : "save_failed", messageOf(error), seemsOutOfRoom(error));
  }
}

/** Ends as soon as its folder is forgotten, also in the middle: it would go on filling it, and hold up the next one. */
function saveWhileConnected(db: Source): Promise<boolean> {
  const bookmark = folderState.bookmark();
  const isStillConnected = () => bookmark !== null && folderState.bookmark() === bookmark;
  const forgotten = new AbortController();
  const stopWatching = folderState.subscribe(() => {
    if (!isStillConnected()) forgotten.abort();
  });
  return withCopyWorker((run) => saveOnce(db, run, isStillConnected), forgotten.signal).finally(stopWatching);
}

let running: Promise<boolean> | null = null;
const isRunning = createStore(false);

/** Whether a save to the connected folder runs, whoever began it. */
export const savingToFolder: Store<boolean> = isRunning;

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
  running ??= saveWhileConnected(db).finally(() => {
    running = null;
    isRunning.set(false);
  });
  isRunning.set(true);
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
