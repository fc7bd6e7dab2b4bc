import { RestoreTargetNotEmptyError } from "@/database/portable";
import { ASSET_SOURCES } from "@/media/files/assetPaths";
import { createLocalImportStorage } from "@/media/import/importStore";
import { IMPORT_STORES } from "@/media/import/receipts";
import { toRegisterInput } from "@/media/import/registerImport";
import { conversationsWithPages } from "@/media/tray/keptPages";
import { forgetErasedTrays, storedTrayAssetIds } from "@/media/tray/trayRecords";
import { keptDirectories } from "@/platform/storage/directoryHandles";
import { copyStorageNow } from "@/platform/storage/keyValue";
import { loadHome } from "@/platform/worker/owner";
import { type DatabaseClient, holdRemovals, inRemovalLine } from "@/repositories/client";
import { saveUnsentText } from "@/shell/boot/unsentText";
import { writeFirstChatId, writeGuide, writeOnboardingDone } from "@/shell/firstLaunch/preferences";
import { filesBack, type RunJob, withDeadline } from "./copyWorker";
import type { CopySummary } from "./files/openCopy";
import { connectFolder, forgetFolder } from "./folderAccess";
import { folderState, isFolderConnected } from "./folderState";
import { holdWhileRestoring, tellCutRestore } from "./messages";
import { reportOnly, restoreCopy } from "./restoreCopy";

const INSPECTION_LIMIT_MS = 600_000;

export type RestoreOutcome = "restored" | "declined" | "nothing" | "notBlank";

type Notebook = Pick<DatabaseClient, "portable" | "selection">;

export async function isNotebookBlank(db: Notebook): Promise<boolean> {
  await saveUnsentText();
  await forgetErasedTrays(db);
  // Pages may still wait for the conversations of a lost notebook.
  const waiting = conversationsWithPages();
  const lost = await db.portable.lostConversations(waiting);
  return lost.length === waiting.length && db.portable.isBlank(storedTrayAssetIds());
}

/** Whether to offer a restore. Also when only the Recycle Bin stands in its way: the refusal then says so. */
export async function mayRestore(db: Notebook & Pick<DatabaseClient, "conversationList">): Promise<boolean> {
  if (await isNotebookBlank(db)) return true;
  return (await db.conversationList.listConversations({ includeArchived: true })).length === 0;
}

/** The key of the folder that a restore came from. */
const RESTORED = "restored-folder";

/**
 * Nothing that was kept for the blank notebook holds for the restored one, which goes on saving to the folder that it
 * came from. Cut off anywhere, it is done again at the next start.
 */
async function leaveBlankNotebook(): Promise<void> {
  writeOnboardingDone(true);
  writeFirstChatId(null);
  writeGuide(null);
  forgetFolder();
  folderState.setLastZip(null);
  // Whoever has just restored a copy needn't be asked to make one.
  folderState.setLastWarned(Date.now());
  const savedMs = folderState.restoredMs();
  const folder = savedMs && (await keptDirectories.get(RESTORED).catch(reportOnly));
  if (folder) await connectFolder(folder, savedMs).catch(reportOnly);
  folderState.setLacksFolder(!isFolderConnected());
  folderState.setRestoring(false);
}

/**
 * Without rows, nothing would ever remove the files that came back. Another restore within the week takes them over.
 * Fails on a full disk.
 */
async function letFilesGo(assets: DatabaseClient["assets"]): Promise<void> {
  for (const source of ASSET_SOURCES) {
    const { candidates } = await createLocalImportStorage(IMPORT_STORES[source]).recover();
    for (const candidate of candidates)
      await assets.registerAsset(toRegisterInput(source, { ...candidate, importedAt: Date.now() }));
  }
}

/** Says after a start what became of a restore in whose middle the last page ended. */
export async function settleCutRestore(db: Pick<DatabaseClient, "portable" | "assets">): Promise<void> {
  if (folderState.isRestoring()) {
    if ((await db.portable.ownerId()) === folderState.restoredOwner()) {
      await leaveBlankNotebook();
      return loadHome();
    }
    folderState.setFilesLeft(true);
    folderState.setRestoring(false);
    tellCutRestore();
  }
  if (!folderState.filesLeft()) return;
  await inRemovalLine(() => letFilesGo(db.assets));
  folderState.setFilesLeft(false);
}

/**
 * Looks at a copy, asks, restores it and starts the app anew. Until the commit nothing is stored, created or
 * saved, and when it fails nothing was changed.
 */
export async function restoreFromFolder(
  db: Notebook,
  run: RunJob,
  source: FileSystemDirectoryHandle | Blob,
  ask: (summary: CopySummary) => Promise<boolean>,
): Promise<RestoreOutcome> {
  if (!(await isNotebookBlank(db))) return "notBlank";
  const summary = await withDeadline(INSPECTION_LIMIT_MS, run("openCopy", source));
  if (!summary) return "nothing";
  if (!(await ask(summary))) return "declined";

  // After a success it stands until the page is gone: the conversation that one could write in is erased.
  const held = holdWhileRestoring();
  const letRemovalsGoOn = await holdRemovals();
  const ownerId = crypto.randomUUID();
  await restoreCopy(
    {
      async bringIn() {
        // A photo may have arrived since the first look, and nobody should wait for all the files in vain.
        if (!(await isNotebookBlank(db))) throw new RestoreTargetNotEmptyError();
        // After an incomplete restore the next saves would destroy what the folder still holds.
        const goesOn =
          summary.complete &&
          !(source instanceof Blob) &&
          (await keptDirectories.put(RESTORED, source).then(() => true, reportOnly));
        folderState.setRestoredMs(goesOn ? summary.createdAtMs : null);
        folderState.setRestoredOwner(ownerId);
        folderState.setRestoring(true);
        copyStorageNow();
        const stopCounting = filesBack.subscribe(held.sayCount);
        // What was typed before the question must be in the database before that checks whether it is blank.
        return run("bringIn").finally(saveUnsentText).finally(stopCounting);
      },
      undo: () => run("undo"),
      removeReleased: (keys) => run("removeReleased", keys),
    },
    db,
    storedTrayAssetIds,
    ownerId,
  ).catch((error: unknown) => {
    folderState.setRestoring(false);
    letRemovalsGoOn();
    held.end();
    throw error;
  });

  await leaveBlankNotebook();
  // Without the mark the first save tries again, unless another device has saved there since.
  if (isFolderConnected()) await run("takeOver", ownerId).catch(reportOnly);
  // This page still holds the blank notebook's user, so its next write would fail.
  loadHome();
  return "restored";
}
