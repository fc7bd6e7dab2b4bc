import { type HeldScreen, holdScreen, showAlert } from "@/platform/alert";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import { countText } from "@/strings/counts";
import { type AppLanguage, currentAppLanguage } from "@/strings/language";
import type { StringTable } from "@/strings/table";
import { fillTemplate, joinSentences, withOneFullStop } from "@/strings/template";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import { fullDiskTexts } from "@/strings/web/fullDisk";
import type { CopySummary } from "./files/openCopy";
import { offersCopy, type StorageView } from "./storageView";
import { tabTexts } from "./tabTexts";

export interface Notice {
  text: string;
  failed: boolean;
}

/**
 * How to restore into a notebook that isn't blank: delete everything first. A connected folder would delete its
 * copy too, so whoever has one is told to stop saving before that.
 */
export function wayToRestore({ tag }: AppLanguage, hasFolder: boolean): string {
  const { onlyIntoBlank, stopSavingFirst, emptyNotebook } = folderCopyTexts(tag);
  return joinSentences(onlyIntoBlank, hasFolder && stopSavingFirst, emptyNotebook);
}

function messages(language: AppLanguage, { hasFolder, erasableTab }: StorageView) {
  const { strings, tag } = language;
  const texts = folderCopyTexts(tag);
  const { makeRoom } = fullDiskTexts(tag);
  const next = erasableTab !== null && tabTexts(erasableTab, tag).afterZip;
  return {
    chooseFailed: joinSentences(strings.storageChooseFailed, texts.pickInside),
    chooseReadOnly: joinSentences(strings.storageChooseFailed, texts.checkFolder),
    chooseNoRoom: joinSentences(strings.storageChooseFailed, makeRoom),
    foreign: joinSentences(texts.foreignCopy, wayToRestore(language, hasFolder)),
    restored: strings.storageRestoreDone,
    zipDamaged: texts.notebookDamaged,
    zipFailed: strings.storageSaveFailed,
    zipNoRoom: joinSentences(strings.storageSaveFailed, makeRoom),
    zipNotTaken: texts.zipNotTaken,
    zipStarted: joinSentences(texts.downloadStarted, next),
    zipStartedPartial: joinSentences(texts.downloadStarted, texts.leftOut, next),
    zipTaken: texts.zipTaken,
    zipTakenPartial: joinSentences(texts.zipTaken, texts.leftOut),
  };
}

/** The outcome of the last thing that was asked of the controller. */
export type StorageMessage = keyof ReturnType<typeof messages>;

export function noticeOf(message: StorageMessage, view: StorageView, language: AppLanguage): Notice {
  return {
    text: messages(language, view)[message],
    failed: !["restored", "zipStarted", "zipTaken"].includes(message),
  };
}

const timeText = (timeMs: number, tag: AppLanguage["tag"]) =>
  new Date(timeMs).toLocaleString(tag, { dateStyle: "short", timeStyle: "short" });

/** The button that leads out of what stands between the notebook and its folder. */
export function wayOutOf(view: StorageView, { strings }: AppLanguage): string | null {
  if (offersCopy(view)) return strings.storageRestore;
  return view.reachable ? null : strings.storageReconnect;
}

/** Why the connected folder doesn't hold the notebook, if it doesn't. */
export function saveProblemOf(view: StorageView, { strings, tag }: AppLanguage): string | null {
  if (!view.hasFolder) return null;
  if (offersCopy(view)) return folderCopyTexts(tag).restoreFirst;
  if (!view.reachable) return strings.storageUnreachable;
  if (view.lastError === "foreign") return folderCopyTexts(tag).foreignCopy;
  if (view.lastError === "damaged") return folderCopyTexts(tag).notebookDamaged;
  // Only files that are damaged on this device were left out, or texts that the state holds too.
  if (view.lastError === "partial") return null;
  const text = view.lastError === "refused" ? strings.storagePartial : strings.storageSaveFailed;
  const advice = view.lackedRoom ? fullDiskTexts(tag).makeRoom : folderCopyTexts(tag).checkFolder;
  return view.lastError && joinSentences(text, advice);
}

export function folderStatus(view: StorageView, language: AppLanguage): Notice {
  const { strings, tag } = language;
  const problem = saveProblemOf(view, language);
  if (problem !== null) return { text: problem, failed: true };
  if (!view.hasFolder) return { text: strings.storageStatusOff, failed: false };
  if (view.lastError === "partial") return { text: strings.storagePartial, failed: false };
  if (view.lastSavedMs === null) return { text: strings.storageNeverSaved, failed: false };
  return {
    text: fillTemplate(strings.storageLastSaved, { time: timeText(view.lastSavedMs, tag) }),
    failed: false,
  };
}

/** Where copies are zips: when the last one was made, as far as a browser can tell. */
export function zipStatus({ lastZipMs }: StorageView, { tag }: AppLanguage): string {
  const { zipStatus, lastZip } = folderCopyTexts(tag);
  return lastZipMs === null ? zipStatus : fillTemplate(lastZip, { time: timeText(lastZipMs, tag) });
}

/** In a few words, for where only a way leads to the storage panel. */
export function copyStatus(view: StorageView, language: AppLanguage): string {
  const { strings } = language;
  if (!canPickDirectory()) return zipStatus(view, language);
  if (!view.hasFolder) return strings.storageStatusOff;
  const problem = saveProblemOf(view, language);
  if (problem === null) return strings.storageStatusOn;
  // The last text below says that the conversations are safe on this device.
  if (!view.reachable || offersCopy(view) || view.lastError === "damaged") return problem;
  return view.lastError === "refused" ? strings.storagePartial : strings.storageSaveFailed;
}

function whatIsRestored({ source, conversations, messages }: CopySummary, strings: StringTable): string {
  return countText(strings, source === "markdown" ? "rebuilt" : "restored", conversations, {
    messages: countText(strings, "messages", messages),
  });
}

function restoreQuestion(summary: CopySummary, isFolder: boolean, language: AppLanguage): string {
  const { source, missing, complete, createdAtMs } = summary;
  const texts = folderCopyTexts(language.tag);
  return joinSentences(
    whatIsRestored(summary, language.strings),
    // A rebuilt notebook has the time of its rebuilding.
    source !== "markdown" &&
      withOneFullStop(fillTemplate(texts.savedAt, { time: timeText(createdAtMs, language.tag) })),
    source === "previous" && texts.previousSave,
    // The original may still hold all that is lacking, or a cloud may still be bringing it.
    !complete && texts.transferAgain,
    missing > 0 && fillTemplate(texts.missingFiles, { n: missing }),
    isFolder && (complete ? texts.savedHereFromThen : texts.staysUntouched),
  );
}

export function askToRestore(summary: CopySummary, isFolder: boolean): Promise<boolean> {
  const language = currentAppLanguage();
  const { strings } = language;
  return new Promise((answer) =>
    showAlert(strings.storageRestoreConfirmTitle, restoreQuestion(summary, isFolder, language), [
      { text: strings.cancel, style: "cancel", onPress: () => answer(false) },
      { text: strings.storageRestore, onPress: () => answer(true) },
    ]),
  );
}

/**
 * For an earlier copy of this notebook, which may have been picked to get back what was deleted since, or a newer one, where
 * the notebook itself came from a backup.
 */
export function askToSaveOver(lostTexts: number, hasFolder: boolean): Promise<boolean> {
  const language = currentAppLanguage();
  const { strings, tag } = language;
  const { saveOver, onlyInCopy } = folderCopyTexts(tag);
  const lost = fillTemplate(onlyInCopy, { n: lostTexts });
  return new Promise((answer) =>
    showAlert(saveOver, joinSentences(lost, wayToRestore(language, hasFolder)), [
      { text: strings.cancel, style: "cancel", onPress: () => answer(false) },
      { text: strings.storageSaveNow, style: "destructive", onPress: () => answer(true) },
    ]),
  );
}

/** Nothing can be done meanwhile but to leave: whoever wrote a note by then could restore nothing. */
export function holdWhileChecking(leave: () => void): HeldScreen {
  const { strings } = currentAppLanguage();
  return holdScreen(strings.integrationChecking, { text: strings.cancel, style: "cancel", onPress: leave });
}

/** Nothing can be typed until it has ended. */
export function holdWhileRestoring() {
  const { tag } = currentAppLanguage();
  const { restoring } = folderCopyTexts(tag);
  const { say, end } = holdScreen(restoring);
  return {
    end,
    sayCount([done, total]: readonly [number, number]): void {
      const count = `${done.toLocaleString(tag)} / ${total.toLocaleString(tag)}`;
      // The database comes last.
      say(done < total ? `${restoring} ${count}` : restoring);
    },
  };
}

export type RestoreProblem = "notBlank" | "nothing" | "tooNew" | "failed" | "noRoom";

/** In an alert, because a picked file may take minutes to arrive, and the person may be anywhere by then. */
export function tellRestoreProblem(problem: RestoreProblem, isFolder: boolean, hasFolder: boolean): void {
  const language = currentAppLanguage();
  const { strings, tag } = language;
  const texts = folderCopyTexts(tag);
  const reasons: Record<RestoreProblem, string> = {
    notBlank: wayToRestore(language, hasFolder),
    nothing: isFolder ? strings.storageRestoreNone : texts.nothingInZip,
    tooNew: texts.tooNew,
    failed: joinSentences(strings.storageRestoreFailed, texts.transferAgain),
    noRoom: joinSentences(strings.storageRestoreFailed, fullDiskTexts(tag).makeRoom),
  };
  showAlert(isFolder ? strings.storageRestoreTitle : texts.zipRestoreTitle, reasons[problem]);
}

/** For the next start, which doesn't know what kind of copy it was. */
export function tellCutRestore(): void {
  const { strings } = currentAppLanguage();
  showAlert(strings.storageRestore, strings.storageRestoreFailed);
}
