import { diagnostics } from "@/diagnostics/diagnostics";
import { messageOf } from "@/lib/errors";
import { createStore, type Store } from "@/lib/store";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import type { DatabaseClient } from "@/repositories/client";
import { saveUnsentText } from "@/shell/boot/unsentText";
import { isDamage } from "@/shell/recovery/damagedNotebook";
import { inSpareTime, type RunJob, withCopyWorker } from "./copyWorker";
import type { LeftOut, SaveResult } from "./files/attachments";
import { openFolder } from "./folderAccess";
import { type FolderError, folderState, isAllSaved } from "./folderState";
import { isNotebookBlank, mayRestore } from "./restore";

type Source = Pick<DatabaseClient, "portable" | "selection" | "conversationList">;

interface Saved {
  root: FileSystemDirectoryHandle;
  result: SaveResult;
}

function noteLeftOut({ skipped, refused, lackedRoom }: LeftOut): void {
  const leftOut = refused ? "refused" : "partial";
  // What the folder has lost of earlier saves comes last, and the next save looks for it here.
  const detail = `${skipped.length}: ${skipped.at(-1)}`;
  folderState.setLastError(skipped.length > 0 ? leftOut : null, detail, lackedRoom);
}

/** Whether the last save missed a file that this one hasn't looked at yet. */
function maybeStillMissing({ unchecked }: SaveResult): boolean {
  const missed = folderState.lastErrorDetail() ?? "";
  return unchecked.some(({ id }) => missed.includes(id));
}

/** Whether the browser has lost the notebook that was saved last: the counts of one that was only emptied go on. */
async function isLost(db: Source): Promise<boolean> {
  const saved = folderState.savedChanges();
  const { content } = await db.portable.changeCounts();
  return saved !== null && content < saved.content && mayRestore(db);
}

/** The outcome isn't recorded for a folder that was forgotten meanwhile. */
async function saveOnce(db: Source, run: RunJob, isStillConnected: () => boolean): Promise<Saved | null> {
  function fail(code: FolderError, detail: string | null = null, lackedRoom = false): null {
    if (isStillConnected()) folderState.setLastError(code, detail, lackedRoom);
    return null;
  }

  // Who has moved all to the Recycle Bin, and has lost nothing, may want that back and no copy of another notebook.
  const mayTakeCopy = async () => (await isNotebookBlank(db)) || isLost(db);
  const failBesideCopy = async () => fail((await mayTakeCopy()) ? "restorable" : "foreign");

  const { portable } = db;
  try {
    const root = await openFolder();
    if (!root) return fail((await isLost(db)) ? "restorable" : "unreachable");
    const { file, changes } = await portable.exportSnapshotFile();
    // A backup or a cloud may have put another time's notebook or copy in the place of the last one.
    const isJustChosen = folderState.savedChanges() === null;
    const found = await run("copyIds", root);
    const copyId = await portable.claimCopy(found, isJustChosen).catch((error: unknown) => {
      // A full device can't note an id, and needs its copy most: it writes one without.
      if (!seemsOutOfRoom(error)) throw error;
      return undefined;
    });
    if (copyId === null) return await failBesideCopy();
    const ownerId = await portable.ownerId();
    const restoredMs = folderState.unsavedRestoreMs(ownerId);
    const result = await run("saveToDirectory", root, file, { ownerId, copyId, restoredMs });
    if (!result) return await failBesideCopy();
    if (isStillConnected()) {
      if (result.refused || !maybeStillMissing(result)) noteLeftOut(result);
      folderState.setLastSaved(result.createdAtMs);
      folderState.setSavedChanges(changes);
    }
    return { root, result };
  } catch (error) {
    if (isStillConnected()) diagnostics.report("local_folder_save_failed", error);
    return fail(isDamage(error) ? "damaged" : "save_failed", messageOf(error), seemsOutOfRoom(error));
  }
}

/** Looks after the files that the folder had before. Whatever ends it, the next save looks again. */
async function mend(run: RunJob, { root, result }: Saved, isStillConnected: () => boolean): Promise<void> {
  const leftOut = await inSpareTime(() => run("mendAttachments", root, result));
  // A disk that was taken out in the middle would seem to have lost all the rest.
  const isThere = leftOut.skipped.length === 0 || (await openFolder()) !== null;
  if (!isStillConnected()) return;
  if (isThere) noteLeftOut(leftOut);
  else folderState.setLastError("unreachable");
}

/** Until the words are in the folder. */
let running: Promise<boolean> | null = null;
/** The end of the last save, for which the next one doesn't wait. */
let ended: Promise<void> = Promise.resolve();
const isRunning = createStore(false);

/** Whether words are on their way into the connected folder, whoever began it. */
export const savingToFolder: Store<boolean> = isRunning;

/**
 * Answers as soon as the words are in the folder. Ends when its folder is forgotten, also in the middle: it would go on
 * filling it, and hold up the next one.
 */
function saveWhileConnected(db: Source): Promise<boolean> {
  const bookmark = folderState.bookmark();
  const isStillConnected = () => bookmark !== null && folderState.bookmark() === bookmark;
  const forgotten = new AbortController();
  const stopWatching = folderState.subscribe(() => {
    if (!isStillConnected()) forgotten.abort();
  });
  return new Promise((answer) => {
    async function save(run: RunJob): Promise<void> {
      const saved = await saveOnce(db, run, isStillConnected);
      answer(saved !== null);
      if (saved) await mend(run, saved, isStillConnected);
    }
    ended = withCopyWorker(save, forgotten.signal)
      .catch(() => answer(false))
      .finally(stopWatching);
  });
}

/**
 * Saves to the connected folder, and answers whether a generation was written; `folderState` has the rest.
 * Unsent text must be in the database by then. A call during a save shares it, unless that save misses a change:
 * then another follows. Never rejects.
 */
export async function saveToFolder(db: Source): Promise<boolean> {
  let saved = await running;
  if (!saved || !(await isAllSaved(db.portable).catch(() => false))) {
    running ??= saveWhileConnected(db).finally(() => {
      running = null;
      isRunning.set(false);
    });
    isRunning.set(true);
    saved = await running;
  }
  await ended;
  return saved;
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
