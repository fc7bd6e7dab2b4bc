import { diagnostics } from "@/diagnostics/diagnostics";
import { nameOf } from "@/lib/errors";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { pickFiles } from "@/platform/files/pickers";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import type { DatabaseClient } from "@/repositories/client";
import { saveUnsentText } from "@/shell/boot/unsentText";
import { isDamage } from "@/shell/recovery/damagedNotebook";
import { type RunJob, withCopyWorker } from "./copyWorker";
import type { CopySummary } from "./files/openCopy";
import {
  connectFolder,
  folderReachable,
  forgetFolder,
  isSaveDue,
  openFolder,
  pickFolder,
  reopenFolder,
} from "./folderAccess";
import { folderState } from "./folderState";
import {
  askToRestore,
  askToSaveOver,
  holdWhileChecking,
  type RestoreProblem,
  type StorageMessage,
  tellRestoreProblem,
} from "./messages";
import { isNotebookBlank, restoreFromFolder } from "./restore";
import { reportOnly } from "./restoreCopy";
import { saveToFolder, writeZip } from "./save";
import { offersCopy, storageView } from "./storageView";
import { dropWaitingZip, handOverZip, takeWaitingZip } from "./zipHandOver";

export type StorageActivity = "choosing" | "saving";

type Outcome = StorageMessage | null;

/** A look at something that was picked. Once `left` is aborted, nobody waits for it any more. */
interface Inspection {
  run: RunJob;
  left: AbortSignal;
  endNotice(): void;
}

function restoreProblemOf(error: unknown): RestoreProblem {
  if (nameOf(error) === "RestoreTargetNotEmptyError") return "notBlank";
  if (seemsOutOfRoom(error)) return "noRoom";
  return nameOf(error) === "SnapshotTooNewError" ? "tooNew" : "failed";
}

/** What a person can do with the copy. Where a browser has no folder picker, the copy is a zip made by hand. */
export function createStorageController(
  db: Pick<DatabaseClient, "portable" | "selection" | "conversationList">,
) {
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

  /**
   * Says "Checking…" from the pick until `check` asks the person or has ended. Answers null as soon as the person
   * leaves by the way out.
   */
  function inspect<Result>(check: (inspection: Inspection) => Promise<Result>): Promise<Result | null> {
    const leaving = new AbortController();
    return new Promise((resolve, reject) => {
      const { end } = holdWhileChecking(() => {
        leaving.abort();
        resolve(null);
      });
      const left = leaving.signal;
      withCopyWorker((run) => check({ run, left, endNotice: end }), left)
        .finally(end)
        .then(resolve, reject);
    });
  }

  /** Says itself why nothing was restored. */
  async function offerRestore(
    { run, left, endNotice }: Inspection,
    isFolder: boolean,
    findSource: () => Promise<FileSystemDirectoryHandle | Blob | null>,
  ): Promise<Outcome> {
    function tell(problem: RestoreProblem): void {
      const view = storageView.getSnapshot();
      // Nothing is saved to a folder that offers its copy, so that loses nothing when the notebook is emptied.
      if (!left.aborted) tellRestoreProblem(problem, isFolder, view.hasFolder && !offersCopy(view));
    }
    try {
      const source = await findSource();
      const ask = (summary: CopySummary) => {
        const answer = askToRestore(summary, isFolder);
        endNotice();
        return answer;
      };
      const outcome = source ? await restoreFromFolder(db, run, source, ask) : "nothing";
      if (outcome === "restored") return outcome;
      if (outcome !== "declined") tell(outcome);
    } catch (error) {
      if (!left.aborted) reportOnly(error);
      tell(restoreProblemOf(error));
    }
    return null;
  }

  /** How many of the copy's messages the notebook still has, and how many texts a save would erase there. */
  async function compare(run: RunJob, root: FileSystemDirectoryHandle) {
    const all = (await run("openCopy", root))?.messages ?? 0;
    if (all === 0) return { kept: 0, lost: 0 };
    const { kept, outdated } = await db.portable.compareTexts(await run("texts"));
    return { kept, lost: all - kept + outdated };
  }

  /** Answers the folder to connect. It looks first: another notebook's copy is never connected, and nothing is merged. */
  async function take(
    inspection: Inspection,
    root: FileSystemDirectoryHandle,
  ): Promise<Outcome | FileSystemDirectoryHandle> {
    const { run, endNotice } = inspection;
    const restoreOrRefuse = async () =>
      (await isNotebookBlank(db)) ? offerRestore(inspection, true, async () => root) : "foreign";
    if ((await run("ownership", root, await db.portable.ownerId())) === "foreign") return restoreOrRefuse();
    const { kept, lost } = await compare(run, root);
    if (lost === 0) return root;
    // The earlier copy of a notebook that was emptied, and perhaps begun anew, counts as another one's.
    if (kept === 0) return restoreOrRefuse();
    const answer = askToSaveOver(lost, storageView.getSnapshot().hasFolder);
    endNotice();
    return (await answer) ? root : null;
  }

  /** A blank notebook is offered what the folder holds: a save would bring it nothing. */
  async function reconnect(root: FileSystemDirectoryHandle): Promise<Outcome> {
    const outcome = (await isNotebookBlank(db)) && (await inspect((inspection) => take(inspection, root)));
    if (typeof outcome === "string") return outcome;
    return (await isSaveDue(db.portable, () => folderState.lastError() !== null)) ? save() : null;
  }

  /** From the connected folder, or from another one where that can't be opened. */
  async function restoreOffered(): Promise<Outcome> {
    const root = await reopenFolder();
    return root ? inspect((inspection) => offerRestore(inspection, true, async () => root)) : restore();
  }

  /** The time of the copy in the folder of a restore, as long as no save has reached it. */
  async function restoredMs(root: FileSystemDirectoryHandle): Promise<number | null> {
    const timeMs = folderState.unsavedRestoreMs(await db.portable.ownerId());
    const connected = timeMs && (await openFolder());
    return connected && (await connected.isSameEntry(root)) ? timeMs : null;
  }

  async function choose(): Promise<Outcome> {
    if (offersCopy(storageView.getSnapshot())) return restoreOffered();
    const reopened = folderReachable.getSnapshot() ? null : await reopenFolder();
    if (reopened) return reconnect(reopened);
    const picked = await pickFolder();
    const outcome =
      picked &&
      (await inspect(async (inspection) => {
        // Whoever has written something wants a new place there, not what lies deeper.
        const search = await isNotebookBlank(db);
        const root = await inspection.run("resolveRoot", picked, { search, create: true });
        if (!root) return "chooseFailed";
        return (await restoredMs(root)) ? root : take(inspection, root);
      }));
    if (outcome === null || typeof outcome === "string") return outcome;
    await connectFolder(outcome, await restoredMs(outcome));
    return save();
  }

  async function restore(): Promise<Outcome> {
    const picked = canPickDirectory()
      ? await pickFolder()
      : (await pickFiles({ accept: ".zip,application/zip" }))[0];
    if (!picked) return null;
    return inspect((inspection) =>
      picked instanceof Blob
        ? offerRestore(inspection, false, async () => picked)
        : offerRestore(inspection, true, () =>
            inspection.run("resolveRoot", picked, { search: true, create: false }),
          ),
    );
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
      if (isDamage(error)) return "zipDamaged";
      return seemsOutOfRoom(error) ? "zipNoRoom" : "zipFailed";
    }
  }

  return {
    state,
    /** Reconnects the folder, or lets the person pick one, and saves to it. A copy that is offered comes back instead. */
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
    /** Takes back the refusal of a folder that tells how to empty the notebook, once that is done. */
    async review(): Promise<void> {
      const told = state.getSnapshot();
      const isOver = told.message === "foreign" && (await isNotebookBlank(db).catch(reportOnly));
      if (isOver && state.getSnapshot() === told) state.set({ activity: null, message: null });
    },
    /** Ends a save that runs, whose outcome nobody waits for any more: another folder can be chosen at once. */
    disconnect(): void {
      operations.cancel();
      forgetFolder();
      state.set({ activity: null, message: null });
    },
  };
}
