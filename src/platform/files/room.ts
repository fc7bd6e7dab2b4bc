import { noRoom, seemsOutOfRoom } from "../storage/fullDisk";
import { DATABASE_FOLDER } from "./addresses";
import { nullIfAbsent } from "./handles";
import { privateRoot, refuseDeleted } from "./privateRoot";
import { openSync, whenReleased, writeWhole } from "./syncFile";

/** Whether the disk takes more. `navigator.storage.estimate()` is no answer: it promises room on a full disk. */
export interface Room {
  /** Rejects with a `QuotaExceededError` unless the disk takes a megabyte now, which it gets back at once. */
  prove(): Promise<void>;
  /** Tells of bytes that were written since. After many, what was proved before counts no more. */
  used(bytes: number): void;
}

/** Written to and cut again. It must stand before the disk is full, because making it takes room too. */
const TRIAL_FILE = "room";
/**
 * What the file holds while there is room, and gives up when there is none. Chromium notes each use of a site's files
 * in a database of its own. When even that finds no room, it evicts all that the sites have stored which it hasn't
 * promised to keep.
 */
const RESERVE_BYTES = 1024 * 1024;
/** Far more than a new entry takes, because other programs write too. */
const PROOF_BYTES = 1024 * 1024;
/** Changes in a row share a proof. In this time hardly another program fills what was proved. */
const PROOF_LASTS_MS = 50;
/** A receipt or a setting is too small to matter in that time. */
const SMALL_BYTES = 65_536;
const RETRY_MS = 3000;

const withTrialLock = <Result>(work: () => Promise<Result>) =>
  navigator.locks.request("orvelline.files.room", work) as Promise<Result>;

let trialHandle: FileSystemFileHandle | undefined;

async function findTrialFile(): Promise<FileSystemFileHandle> {
  const root = await privateRoot();
  const standing = await root.getFileHandle(TRIAL_FILE).catch(nullIfAbsent);
  if (standing) return standing;
  // The data worker makes the file as soon as there is room. Without a notebook there is nothing to lose.
  if (await root.getDirectoryHandle(DATABASE_FOLDER).catch(nullIfAbsent)) throw noRoom();
  return root.getFileHandle(TRIAL_FILE, { create: true });
}

const openTrialFile = () =>
  whenReleased(async () => {
    await refuseDeleted();
    trialHandle ??= await findTrialFile();
    return openSync(trialHandle);
  });

async function tryToWrite(bytes: number): Promise<void> {
  const file = await openTrialFile().catch((error) => {
    trialHandle = undefined;
    throw error;
  });
  let kept = 0;
  try {
    const reserved = Math.min(file.getSize(), RESERVE_BYTES);
    // A proof may have been cut short, and writing over what it left would prove nothing.
    file.truncate(reserved);
    // Not flushed: the room is taken as soon as it is written, and flushing would only cost time.
    writeWhole(file, new Uint8Array(RESERVE_BYTES - reserved + bytes), reserved);
    kept = RESERVE_BYTES;
  } catch (error) {
    throw noRoom(error);
  } finally {
    // On a full disk the reserve goes to the browser at once.
    file.truncate(kept);
    file.close();
  }
}

function createRoom(): Room {
  let provedUntil = 0;
  let proof: Promise<void> | null = null;
  async function proveAnew(): Promise<void> {
    await withTrialLock(() => tryToWrite(PROOF_BYTES));
    provedUntil = performance.now() + PROOF_LASTS_MS;
  }
  return {
    async prove() {
      if (performance.now() < provedUntil) return;
      proof ??= proveAnew().finally(() => {
        proof = null;
      });
      await proof;
    },
    used(bytes) {
      if (bytes > SMALL_BYTES) provedUntil = 0;
    },
  };
}

export const browserRoom = createRoom();

/**
 * Makes the trial file where a notebook has none, once `proveOtherwise` has found room in some file that stands. On a
 * full disk that throws an error of the database, and this waits. What others want to prove meanwhile stands in line.
 */
export async function keepTrialFile(proveOtherwise: () => void): Promise<void> {
  async function isThere(): Promise<boolean> {
    const root = await privateRoot();
    if (await root.getFileHandle(TRIAL_FILE).catch(nullIfAbsent)) return true;
    try {
      proveOtherwise();
    } catch (error) {
      if (seemsOutOfRoom(error)) return false;
      throw error;
    }
    await root.getFileHandle(TRIAL_FILE, { create: true });
    await tryToWrite(0);
    return true;
  }
  while (!(await withTrialLock(isThere))) await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
}
