import type { ChangeCounts } from "@/database/portable";
import { timelineBenchmarkEnabled } from "@/diagnostics/flags";
import { plainEqual } from "@/lib/plainEqual";
import { createStore } from "@/lib/store";
import { Storage } from "@/platform/storage/keyValue";
import type { DatabaseClient } from "@/repositories/client";
import { readStorageMode } from "@/shell/firstLaunch/preferences";

/**
 * "foreign": the folder holds another notebook's copy, so nothing was written. "restorable": this notebook is blank
 * beside such a copy, which may be all that is left of a lost one. "damaged": the notebook can't be read whole. "refused":
 * the folder lacks photos or files that it could have; "partial" are other files left out.
 */
export type FolderError =
  "unreachable" | "partial" | "refused" | "save_failed" | "foreign" | "restorable" | "damaged";

const PREFIX = "orvelline.storage.";

const writes = createStore(0);

// What can't be read is absent and a failed write is ignored: the folder itself says whose it is and what it holds.

// The benchmark's database knows of no folder, or it would be saved over the notebook's copy.

function read(key: string): string | null {
  if (timelineBenchmarkEnabled) return null;
  try {
    return Storage.getItemSync(PREFIX + key);
  } catch {
    return null;
  }
}

function write(key: string, value: string | null): void {
  if (timelineBenchmarkEnabled) return;
  try {
    if (value === null) Storage.removeItemSync(PREFIX + key);
    else Storage.setItemSync(PREFIX + key, value);
  } catch {
    return;
  }
  writes.set(writes.getSnapshot() + 1);
}

function readTime(key: string): number | null {
  const time = Number(read(key));
  return Number.isFinite(time) && time > 0 ? time : null;
}

const writeTime = (key: string, time: number | null) => write(key, time === null ? null : String(time));

/** What is remembered of the folder copy between starts. */
export const folderState = {
  subscribe: writes.subscribe,

  uri: () => read("folderUri"),
  setUri: (uri: string | null) => write("folderUri", uri),
  bookmark: () => read("folderBookmark"),
  setBookmark: (bookmark: string | null) => write("folderBookmark", bookmark),

  lastSavedMs: () => readTime("lastSavedMs"),
  /** Also forgets since when the folder has lacked the last save, as another one counts from now on. */
  setLastSaved(time: number | null): void {
    writeTime("lastSavedMs", time);
    folderState.setCopyGone(null);
  },

  /** When a look at the folder first missed the last save there. */
  copyGoneMs: () => readTime("copyGoneMs"),
  setCopyGone: (time: number | null) => writeTime("copyGoneMs", time),

  /** When the last zip was made that somebody took. No browser tells whether a download has arrived. */
  lastZipMs: () => readTime("lastZipMs"),
  setLastZip: (time: number | null) => writeTime("lastZipMs", time),

  /** When a banner last said that the browser may erase this tab's notes. */
  lastWarnedMs: () => readTime("lastWarnedMs"),
  setLastWarned: (time: number | null) => writeTime("lastWarnedMs", time),

  lastError: () => read("lastError") as FolderError | null,
  lastErrorDetail: () => read("lastErrorDetail"),
  /** Whether the last error came of a full disk. */
  lackedRoom: () => read("lackedRoom") === "1",
  setLastError(code: FolderError | null, detail: string | null = null, lackedRoom = false): void {
    write("lackedRoom", code !== null && lackedRoom ? "1" : null);
    write("lastErrorDetail", code === null ? null : detail);
    write("lastErrorTold", null);
    write("lastError", code);
  },

  /** Whether a banner has told of the last error since it was found. */
  lastErrorTold: () => read("lastErrorTold") === "1",
  setLastErrorTold: () => write("lastErrorTold", "1"),

  /** The database's counts at the last save. Any others mean that a save is due, also after a restart. */
  savedChanges(): ChangeCounts | null {
    // An earlier version wrote no third one.
    const counts = /^(\d+) (\d+)(?: (\d+))?$/.exec(read("savedChanges") ?? "");
    const [, content, drafts, expired = 0] = counts ?? [];
    return counts && { content: Number(content), drafts: Number(drafts), expired: Number(expired) };
  },
  setSavedChanges: (counts: ChangeCounts | null) =>
    write("savedChanges", counts && `${counts.content} ${counts.drafts} ${counts.expired}`),

  /** Whether a restore is under way. It stays when the page ends in the middle. */
  isRestoring: () => read("restoring") === "1",
  setRestoring: (restoring: boolean) => write("restoring", restoring ? "1" : null),

  /** The owner id that the last restore has given to the notebook, or would have. */
  restoredOwner: () => read("restoredOwner"),
  setRestoredOwner: (ownerId: string) => write("restoredOwner", ownerId),

  /** The time of the copy that is coming back, if its folder is to be saved to. */
  restoredMs: () => readTime("restoredMs"),
  setRestoredMs: (time: number | null) => writeTime("restoredMs", time),

  /**
   * The time of the copy that came back from the connected folder, until a save has reached it: it may bear another's
   * mark. Null for a notebook that was begun after the restored one was lost: it would be saved over that copy.
   */
  unsavedRestoreMs(ownerId: string): number | null {
    const isUnsaved = folderState.restoredOwner() === ownerId && folderState.savedChanges() === null;
    return isUnsaved ? folderState.lastSavedMs() : null;
  },

  /** Whether a restore has left the notebook without a folder, and nobody was told yet. */
  lacksFolder: () => read("lacksFolder") === "1",
  setLacksFolder: (lacks: boolean) => write("lacksFolder", lacks ? "1" : null),

  /** Whether a restore that never ended has left files without rows. */
  filesLeft: () => read("filesLeft") === "1",
  setFilesLeft: (left: boolean) => write("filesLeft", left ? "1" : null),

  folderCreated: () => read("folderCreated") === "1",
  setFolderCreated: () => write("folderCreated", "1"),
};

/** Whether the last save had all that the notebook holds now. */
export const isAllSaved = async ({ changeCounts }: Pick<DatabaseClient["portable"], "changeCounts">) =>
  plainEqual(await changeCounts(), folderState.savedChanges());

/** Whether nobody has written anything between two counts. What has expired may be another. */
export const hasSameWords = (a: ChangeCounts, b: ChangeCounts | null): boolean =>
  a.content === b?.content && a.drafts === b.drafts;

/** Whether changes are to be saved to a folder. */
export const isFolderConnected = (): boolean => readStorageMode() === "local" && folderState.uri() !== null;
