import { diagnostics } from "@/diagnostics/diagnostics";
import { nameOf } from "@/lib/errors";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { pickFiles } from "@/platform/files/pickers";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import type { DatabaseClient } from "@/repositories/client";
import { saveUnsentText } from "@/shell/boot/unsentText";
import { type RunJob, withCopyWorker } from "./copyWorker";
import { connectFolder, folderReachable, forgetFolder, pickFolder, reopenFolder } from "./folderAccess";
import { askToRestore, type StorageMessage } from "./messages";
import { isNotebookBlank, restoreFromFolder } from "./restore";
import { reportOnly } from "./restoreCopy";
import { saveToFolder, writeZip } from "./save";
import { dropWaitingZip, handOverZip, takeWaitingZip } from "./zipHandOver";

export type StorageActivity = "choosing" | "saving";

type Outcome = StorageMessage | null;

/** What a person can do with the copy. Where a browser has no folder picker, the copy is a zip made by hand. */
export function createStorageController(db: Pick<DatabaseClient, "portable" | "selection">) {
  const state = createStore<{ activity: StorageActivity | null; message: Outcome }>({
    activity: null,
    message: null,
  });
  const operations = createGeneration();
  const begin = (activity: StorageActivity) => state.set({ activity, message: null });

  /** One operation at a time; it begins inside the press, as a picker must. `work` never rejects. */
  async function perform(activity: StorageActivity, work: () => Promise<Outcome>): Promise<void> {
    const current = state.getSnapshot();
    if (current.activity !== null || current.message === "restored") return;
    const isCurrent = operations.next();
    begin(activity);
    const message = await work();
    if (isCurrent()) state.set({ activity: null, message });
  }

  async function save(): Promise<Outcome> {
    begin("saving");
    await saveUnsentText();
    await saveToFolder(db);
    return null;
  }

  async function offerRestore(run: RunJob, source: FileSystemDirectoryHandle | Blob): Promise<Outcome> {
    const isFolder = !(source instanceof Blob);
    try {
      const outcome = await restoreFromFolder(db, run, source, (summary) => askToRestore(summary, isFolder));
      if (outcome === "nothing" && !isFolder) return "nothingInZip";
      return outcome === "declined" ? null : outcome;
    } catch (error) {
      reportOnly(error);
      if (nameOf(error) === "RestoreTargetNotEmptyError") return "notBlank";
      if (seemsOutOfRoom(error)) return "restoreNoRoom";
      return nameOf(error) === "SnapshotTooNewError" ? "tooNew" : "restoreFailed";
    }
  }

  /** Whether the copy has messages of which the notebook has none any more: a save would erase the last of them. */
  async function holdsOnlyLostMessages(run: RunJob, root: FileSystemDirectoryHandle): Promise<boolean> {
    const copy = await run("openCopy", root);
    return !!copy?.messages && !(await db.portable.holdsMessageOf(await run("messageIds")));
  }

  /** It looks first: another notebook's copy is never connected, and nothing is merged. */
  async function take(run: RunJob, picked: FileSystemDirectoryHandle): Promise<Outcome | "connected"> {
    const root = await run("resolveRoot", picked, true);
    if (!root) return "chooseFailed";
    const ownership = await run("ownership", root, await db.portable.ownerId());
    // The earlier copy of a notebook that was emptied, and perhaps begun anew, counts as another one's.
    if (ownership === "foreign" || (ownership === "own" && (await holdsOnlyLostMessages(run, root))))
      return (await isNotebookBlank(db)) ? offerRestore(run, root) : "foreign";
    await connectFolder(root, null);
    return "connected";
  }

  async function choose(): Promise<Outcome> {
    if (!folderReachable.getSnapshot() && (await reopenFolder())) return save();
    const picked = await pickFolder();
    const outcome = picked && (await withCopyWorker((run) => take(run, picked)));
    return outcome === "connected" ? save() : outcome;
  }

  async function restore(): Promise<Outcome> {
    const picked = canPickDirectory()
      ? await pickFolder()
      : (await pickFiles({ accept: ".zip,application/zip" }))[0];
    if (!picked) return null;
    return withCopyWorker(async (run) => {
      const source = picked instanceof Blob ? picked : await run("resolveRoot", picked, false);
      return source ? offerRestore(run, source) : "nothing";
    });
  }

  function chooseFailed(error: unknown): Outcome {
    // The browser's question about the permission has used up the press, so the picker stayed shut.
    if (nameOf(error) === "SecurityError" && !folderReachable.getSnapshot()) return null;
    diagnostics.report("local_folder_choose_failed", error);
    if (seemsOutOfRoom(error)) return "chooseNoRoom";
    return nameOf(error) === "NoModificationAllowedError" ? "chooseReadOnly" : "chooseFailed";
  }

  async function saveZip(): Promise<Outcome> {
    try {
      const { file, skipped } = await writeZip(db);
      begin("choosing");
      return await handOverZip(file, skipped.length === 0);
    } catch (error) {
      diagnostics.report("local_folder_save_failed", error);
      return seemsOutOfRoom(error) ? "zipNoRoom" : "zipFailed";
    }
  }

  return {
    state,
    /** Reconnects the folder, or lets the person pick one, and saves to it. */
    choose: () => perform("choosing", () => choose().catch(chooseFailed)),
    async saveNow(): Promise<void> {
      if (state.getSnapshot().activity !== null) takeWaitingZip();
      else await perform("saving", canPickDirectory() ? save : saveZip);
    },
    restore(): Promise<void> {
      // A finished zip may wait two minutes for its press, and nothing else could begin meanwhile.
      if (dropWaitingZip()) state.set({ activity: null, message: null });
      return perform("choosing", () => restore().catch(chooseFailed));
    },
    disconnect(): void {
      forgetFolder();
      state.set({ ...state.getSnapshot(), message: null });
    },
  };
}
