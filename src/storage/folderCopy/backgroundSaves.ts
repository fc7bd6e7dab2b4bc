import { showBanner } from "@/design/banner/banners";
import { appState } from "@/platform/appState";
import { systemTimers } from "@/platform/timers";
import type { DatabaseClient } from "@/repositories/client";
import { saveUnsentText } from "@/shell/boot/unsentText";
import { currentAppLanguage } from "@/strings/language";
import { type FolderError, folderState } from "./folderState";
import { noticeOf, saveProblemOf } from "./messages";
import { saveToFolder } from "./save";
import { startSaveSchedule } from "./saveSchedule";
import { createStorageController } from "./storageController";
import { storageView } from "./storageView";

const BANNER = { topic: "folder-copy", lifetimeMs: 15_000, numberOfLines: 0 };

async function reconnect(db: DatabaseClient): Promise<void> {
  const controller = createStorageController(db);
  await controller.choose();
  const { message } = controller.state.getSnapshot();
  if (message === null) return showProblem(db);
  showBanner({ ...BANNER, text: noticeOf(message, storageView.getSnapshot(), currentAppLanguage()).text });
}

function showProblem(db: DatabaseClient): void {
  const language = currentAppLanguage();
  const view = storageView.getSnapshot();
  const text = saveProblemOf(view, language);
  if (text === null) return;
  const title = language.strings.storageReconnect;
  function onPress() {
    banner.close();
    void reconnect(db);
  }
  const undo = view.reachable ? undefined : { title, label: title, hint: text, onPress };
  const banner = showBanner({ ...BANNER, text, undo });
  // The storage panel offers the same way out, and the banner would go on naming a fault that is over.
  const stopWatching = storageView.subscribe(() => {
    if (saveProblemOf(storageView.getSnapshot(), language) !== null) return;
    stopWatching();
    banner.close();
  });
}

/**
 * Keeps the connected folder up to date. A copy must not stop in silence, so each error is shown once per start,
 * and again when it returns after a good save: a permission given "this time" also ends while the tab is hidden.
 */
export function startBackgroundSaves(db: DatabaseClient): () => void {
  const shown = new Set<FolderError>();
  async function save() {
    if ([null, "partial"].includes(folderState.lastError())) shown.clear();
    if (await saveToFolder(db)) return;
    const error = folderState.lastError();
    // Nobody sees the banner of a hidden page, and its return tries again.
    if (error === null || shown.has(error) || appState.getSnapshot() !== "active") return;
    shown.add(error);
    showProblem(db);
  }
  return startSaveSchedule({
    portable: db.portable,
    save,
    flushDrafts: saveUnsentText,
    appState,
    timers: systemTimers,
  });
}
