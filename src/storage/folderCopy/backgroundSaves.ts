import { type ShownBanner, showBanner } from "@/design/banner/banners";
import { DAY_MS } from "@/domain";
import { together } from "@/lib/listen";
import { appState } from "@/platform/appState";
import { systemTimers } from "@/platform/timers";
import type { DatabaseClient } from "@/repositories/client";
import { saveUnsentText } from "@/shell/boot/unsentText";
import { currentAppLanguage } from "@/strings/language";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import { isSaveDue } from "./folderAccess";
import { folderState, hasSameWords, isFolderConnected } from "./folderState";
import { noticeOf, saveProblemOf, wayOutOf } from "./messages";
import { saveToFolder } from "./save";
import { startSaveSchedule } from "./saveSchedule";
import { createStorageController } from "./storageController";
import { offersCopy, storageView } from "./storageView";

const BANNER = { topic: "folder-copy", lifetimeMs: 15_000, numberOfLines: 0, outlivesScreen: true };

const currentProblem = () => saveProblemOf(storageView.getSnapshot(), currentAppLanguage());

/**
 * Keeps the connected folder up to date. A copy must not stop in silence, so each problem is shown once on each occasion,
 * and again when it returns after a good save: a permission given "this time" also ends while the tab is hidden.
 */
export function startBackgroundSaves(db: DatabaseClient): () => void {
  const told = new Set<string>();
  let visit = 0;
  let banner: ShownBanner | null = null;

  function show(text: string, wayOut: string | null): void {
    const undo = wayOut && { title: wayOut, label: wayOut, hint: text, onPress: () => void reconnect() };
    // Whoever misses this one and writes a note can't have the copy back.
    const lifetimeMs = offersCopy(storageView.getSnapshot()) ? DAY_MS : BANNER.lifetimeMs;
    banner = showBanner({ ...BANNER, lifetimeMs, text, undo: undo || undefined });
  }

  /** What the banner says is over, and is told again if it returns. */
  function takeBack(): void {
    told.clear();
    banner?.close();
  }

  const showProblem = (text: string) => show(text, wayOutOf(storageView.getSnapshot(), currentAppLanguage()));

  /** After an incomplete restore its folder isn't saved to, and only the question before it said so. */
  function tellOfMissingFolder(): void {
    if (!folderState.lacksFolder() || appState.getSnapshot() !== "active") return;
    folderState.setLacksFolder(false);
    const { strings, tag } = currentAppLanguage();
    if (!isFolderConnected()) show(folderCopyTexts(tag).notSavedYet, strings.storageChoose);
  }

  async function reconnect(): Promise<void> {
    banner?.close();
    const controller = createStorageController(db);
    await controller.choose();
    const { message } = controller.state.getSnapshot();
    const problem = currentProblem();
    if (message !== null)
      showBanner({
        ...BANNER,
        text: noticeOf(message, storageView.getSnapshot(), currentAppLanguage()).text,
      });
    else if (problem !== null) showProblem(problem);
  }

  const isRefusal = () => folderState.lastError() === "refused";

  async function occasion(): Promise<string> {
    // A folder may refuse a photo for good. Each further one is news, and the detail begins with their number.
    if (isRefusal()) return `${folderState.lastErrorDetail()?.split(":")[0]} refused`;
    // The folder may be on a disk in a drawer, or another device's by now, and this one is kept for reading.
    const saved = folderState.savedChanges();
    const isAtRest =
      ["unreachable", "foreign"].includes(folderState.lastError() ?? "") &&
      hasSameWords(await db.portable.changeCounts(), saved);
    return isAtRest ? `${saved?.content} saved` : `visit ${visit}`;
  }

  async function save(): Promise<void> {
    const wasOffered = offersCopy(storageView.getSnapshot());
    await saveToFolder(db);
    // Something now keeps the copy out, or does so no more.
    if (wasOffered !== offersCopy(storageView.getSnapshot())) takeBack();
    const problem = currentProblem();
    // Nobody sees the banner of a hidden page, and its return tries again.
    if (problem === null || appState.getSnapshot() !== "active") return;
    // Until a look at all photos has ended, this is the word of an earlier one, and what that missed may be back.
    if (isRefusal() && folderState.lastErrorTold()) return;
    folderState.setLastErrorTold();
    const news = `${problem} ${await occasion()}`;
    if (told.has(news)) return;
    told.add(news);
    showProblem(problem);
  }

  tellOfMissingFolder();
  return together(
    startSaveSchedule({
      portable: db.portable,
      isDue: (hasProblem) => isSaveDue(db.portable, hasProblem),
      save,
      hasProblem: () => currentProblem() !== null,
      flushDrafts: saveUnsentText,
      appState,
      timers: systemTimers,
    }),
    appState.subscribe(() => {
      visit += 1;
    }),
    // What is written keeps the copy out. The next save finds what to say then, and again once that is deleted.
    db.events.subscribe(({ type }) => {
      if (type === "message.created" && offersCopy(storageView.getSnapshot())) takeBack();
    }),
    // The storage panel offers the same way out, and the banner would go on naming a problem that is over.
    storageView.subscribe(() => {
      if (currentProblem() === null) takeBack();
    }),
  );
}
