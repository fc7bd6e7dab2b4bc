import { holdLock } from "../worker/locks";

/** Held by a page whose files the browser has deleted. A lock tells every worker, also one that starts later. */
const DELETED = "orvelline.files.deleted";

/**
 * Rejects as for an absent file once the private files were deleted beneath an open notebook. If somebody still looks for
 * them then, some versions of Chromium give none to any later page until they are closed.
 */
export async function refuseDeleted(): Promise<void> {
  const { held = [] } = await navigator.locks.query();
  if (held.some(({ name }) => name === DELETED))
    throw new DOMException("the browser has deleted the files", "NotFoundError");
}

/** The directory that holds all private files. */
export async function privateRoot(): Promise<FileSystemDirectoryHandle> {
  await refuseDeleted();
  return navigator.storage.getDirectory();
}

/** Has everybody refused until the returned function is called or this page ends. */
export const leavePrivateFiles = (signal: AbortSignal): Promise<() => void> => holdLock(DELETED, signal);
