import { nameOf } from "@/lib/errors";

/** The name of the error when the browser opens none of the files that it can read, until it is started anew. */
export const FILES_STUCK = "FilesStuckError";

/**
 * Whether only a new start of the browser helps. Firefox reaches no site's data when it was started on an entirely full
 * disk, and can't even say how much there is, as it can in a private window.
 */
export async function isStuck(error: unknown): Promise<boolean> {
  if (nameOf(error) !== "UnknownError") return nameOf(error) === FILES_STUCK;
  // Safari before 17 lacks it, and fails like this in a private tab.
  if (!navigator.storage.estimate) return false;
  return navigator.storage.estimate().then(
    () => false,
    () => true,
  );
}

/** What a full disk is reported as: each browser has another name for it. */
export const noRoom = (cause?: unknown) =>
  Object.assign(new DOMException("the disk is full", "QuotaExceededError"), { cause });

export const isOutOfRoom = (error: unknown): boolean =>
  error instanceof Error && error.name === "QuotaExceededError";

/** For work that also writes to the database, which reports a refused write only as an error of the disk. */
export const seemsOutOfRoom = (error: unknown): boolean =>
  isOutOfRoom(error) ||
  (error instanceof Error && (/^SQLITE_(FULL|IOERR)/.test(error.message) || seemsOutOfRoom(error.cause)));

/**
 * SQLite's pool begins by making a file, only to see that the browser is new enough, which the app has checked
 * before. A full disk refuses that file, and making it there endangers all others. While `install` starts, its first
 * look at the private files finds a folder in which that trial succeeds and nothing is written.
 */
export function withoutTrialFile<Pool>(install: () => Promise<Pool>): Promise<Pool> {
  const { storage } = navigator;
  const trialFolder = {
    getFileHandle: () => ({ createSyncAccessHandle: () => ({ close() {} }) }),
    removeEntry() {},
  };
  const restore = () => Reflect.deleteProperty(storage, "getDirectory");
  Object.assign(storage, { getDirectory: () => restore() && trialFolder });
  return install().finally(restore);
}
