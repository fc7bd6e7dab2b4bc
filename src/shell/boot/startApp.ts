import { diagnostics } from "@/diagnostics/diagnostics";
import { nameOf } from "@/lib/errors";
import { activateWaitingUpdate, dropFailedWorker, isPastWorker, keepAppOffline } from "@/platform/appUpdate";
import { showBarePage } from "@/platform/barePage";
import { onUnexpectedFailure } from "@/platform/failures";
import { runAfterInteractions } from "@/platform/idle";
import { isCodeUnavailable } from "@/platform/lazyCode";
import { openFiles } from "@/platform/storage/files";
import { isOutOfRoom, isStuck } from "@/platform/storage/fullDisk";
import { storageEntries } from "@/platform/storage/keyValue";
import { isStartedByShare } from "@/platform/storage/sharesInMemory";
import { connectDataWorker } from "@/platform/worker/dataWorker";
import {
  claimOwnership,
  findObstacle,
  loadHome,
  reloadedToTakeOver,
  reloadPage,
} from "@/platform/worker/owner";
import { NOT_LOADED_COPY, RETRY_LABEL, TOO_OLD_COPY } from "@/strings/recovery";
import type { Frame, Notice } from "./frame";
import { copyStorageTo, takeNewerCopy } from "./storageCopy";
import { waitForOwnership, watchOwnership } from "./tabOwnership";

/** A browser that is too old may fail on the very modules that would say so in its language. */
function showNotLoaded() {
  const words = findObstacle() === "unsupported" ? TOO_OLD_COPY : NOT_LOADED_COPY;
  showBarePage({ ...words, button: RETRY_LABEL }, () => reloadPage());
}

async function noticeOf(error: unknown): Promise<Notice> {
  // A new start of the page doesn't help there, only one of the browser.
  if (await isStuck(error)) return { kind: "storeStuck" };
  const act = () => reloadPage();
  if (isOutOfRoom(error)) return { kind: "storeFull", act };
  // The data worker of the page before still has its lock.
  return { kind: nameOf(error) === "TimeoutError" ? "storeStopped" : "storeUnavailable", act };
}

/** From the first script to the app on the screen, or to a page that says why it isn't there. */
export async function startApp(thread: Worker, loadFrame: () => Promise<Frame>): Promise<void> {
  onUnexpectedFailure(diagnostics.report);
  if (await isPastWorker()) return loadHome();
  void dropFailedWorker();
  // Before the router tidies the address. A new service worker wouldn't have what was shared with the old one.
  const startedByShare = isStartedByShare();
  let loading: Promise<Frame> | undefined;
  let loaded: Frame | undefined;
  const frame = () => {
    loading ??= loadFrame().then(async (found) => {
      await found.prepare();
      loaded = found;
      return found;
    });
    loading.catch(showNotLoaded);
    return loading;
  };
  const show = (notice: Notice) =>
    loaded ? loaded.showNotice(notice) : void frame().then(() => show(notice));

  const worker = connectDataWorker(thread);
  const obstacle = findObstacle();
  if (obstacle) return show({ kind: obstacle });

  // The app's modules read preferences, so they wait where only the key/value file can have any.
  const hasPreferences = storageEntries().length > 0;
  if (hasPreferences) void frame();

  let isEnding = () => false;
  try {
    const ownership = claimOwnership();
    if (!(await waitForOwnership(ownership, reloadedToTakeOver(), show))) return;
    isEnding = watchOwnership(ownership, worker, show);
    const filesTaken = worker.takeFiles().then(() => takeNewerCopy(worker));
    const [updated, replaced] = await Promise.all([
      !startedByShare && activateWaitingUpdate([loading, filesTaken]),
      filesTaken,
    ]);
    if (updated || (replaced && hasPreferences)) return reloadPage();
  } catch (error) {
    if (isEnding()) return;
    if (isCodeUnavailable(error)) return showNotLoaded();
    return show(await noticeOf(error));
  }

  const copyStorage = copyStorageTo(worker);
  const { showApp } = await frame();
  if (isEnding()) return;
  showApp();
  runAfterInteractions(() => {
    copyStorage();
    openFiles(worker).catch(() => {});
    keepAppOffline();
  });
}
