import { currentBanners, isDayLong, showBanner } from "@/design/banner/banners";
import { DAY_MS } from "@/domain";
import { showAlert } from "@/platform/alert";
import { appState } from "@/platform/appState";
import { askWhetherKept, type ErasableTab, erasableTab } from "@/platform/erasableTab";
import type { DatabaseClient } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import { folderState } from "./folderState";
import { noticeOf } from "./messages";
import { createStorageController } from "./storageController";
import { storageView } from "./storageView";
import { tabTexts } from "./tabTexts";

/** It leaves people alone for so long after a warning, and after a copy. */
const PAUSE_MS = 7 * DAY_MS;
/** Nobody is warned right after the first note. */
const FIRST_NOTE_PAUSE_MS = 3_600_000;

const BANNER = { topic: "erasable-tab", lifetimeMs: 20_000, numberOfLines: 0, outlivesScreen: true };

/** A time that a clock set back has left in the future is no reason to be silent until then. */
const isWithin = (pauseMs: number, time: number | null, now: number) =>
  time !== null && time <= now && now - time < pauseMs;

async function isDue(db: DatabaseClient, tab: ErasableTab): Promise<boolean> {
  const now = Date.now();
  // Another app may have ignored the download of its window, and the notes are as hard to find after it.
  const lastZipMs = tab === "insideApp" ? null : folderState.lastZipMs();
  if ([lastZipMs, folderState.lastWarnedMs()].some((time) => isWithin(PAUSE_MS, time, now))) return false;
  const firstNoteMs = await db.activity.getFirstActivityAt();
  return firstNoteMs !== null && !isWithin(FIRST_NOTE_PAUSE_MS, firstNoteMs, now);
}

async function saveZip(db: DatabaseClient): Promise<void> {
  const language = currentAppLanguage();
  const { storageSaving } = language.strings;
  const busy = showBanner({ ...BANNER, text: storageSaving, busyLabel: storageSaving });
  const controller = createStorageController(db);
  // A phone may end the page in the middle: then the next visit offers it again.
  folderState.setLastWarned(null);
  await controller.saveNow();
  folderState.setLastWarned(Date.now());
  busy.close();
  const { message } = controller.state.getSnapshot();
  if (message === null) return;
  // In an alert, because it says what to do next, and the browser may ask about the download meanwhile.
  showAlert(
    folderCopyTexts(language.tag).zipTitle,
    noticeOf(message, storageView.getSnapshot(), language).text,
  );
}

async function warnIfDue(db: DatabaseClient): Promise<void> {
  await askWhetherKept();
  const tab = erasableTab.getSnapshot();
  if (tab === null || !(await isDue(db, tab)) || appState.getSnapshot() !== "active") return;
  // It would lie over another banner, which may offer what can't be had later. The next visit is soon enough.
  if (currentBanners.getSnapshot().some(({ banner }) => !isDayLong(banner.lifetimeMs))) return;
  folderState.setLastWarned(Date.now());
  const { strings, tag } = currentAppLanguage();
  const text = tabTexts(tab, tag).banner;
  const title = strings.storageSaveNow;
  // An app may ignore the downloads of a window inside it, and one press would seem to have saved everything.
  const undo =
    tab === "insideApp" ? undefined : { title, label: title, hint: text, onPress: () => void saveZip(db) };
  const { close } = showBanner({ ...BANNER, text, undo });
  // The storage panel offers the same.
  const earlierZipMs = folderState.lastZipMs();
  const stopWatching = folderState.subscribe(() => {
    if (folderState.lastZipMs() === earlierZipMs) return;
    stopWatching();
    close();
  });
}

/**
 * Tells whoever writes in a tab that its notes may be lost, and what to do: when the app starts, and when one comes back
 * to it. Returns a function that ends it.
 */
export function startTabWarnings(db: DatabaseClient): () => void {
  // Only a data worker that has stopped rejects, and this page ends with it.
  const check = () => void warnIfDue(db).catch(() => {});
  check();
  return appState.subscribe(check);
}
