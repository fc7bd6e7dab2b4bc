import type { ComposerDraftStore } from "@/drafts/store";
import { activateWaitingUpdate } from "@/platform/appUpdate";
import { reloadPage } from "@/platform/worker/owner";

// Long enough for any healthy write, and well within the time that a waiting tab allows.
const FLUSH_LIMIT_MS = 1500;
const SECOND_RELOAD_MS = 2000;

let drafts: Pick<ComposerDraftStore, "flushAll"> | null = null;

export function setUnsentTextStore(store: Pick<ComposerDraftStore, "flushAll">): void {
  drafts = store;
}

/**
 * To call before this page gives the notebook up or starts anew. The journal is written before it returns;
 * the promise waits for the database as well, but never rejects and never hangs.
 */
export async function saveUnsentText(): Promise<void> {
  await Promise.race([drafts?.flushAll(), new Promise((resolve) => setTimeout(resolve, FLUSH_LIMIT_MS))]);
}

const underWay = new Set<Promise<unknown>>();

/** Names work that a new start would cut off, such as the copying of chosen files. It must never reject. */
export function finishBeforeNewStart(work: Promise<unknown>): void {
  underWay.add(work);
  void work.then(() => underWay.delete(work));
}

export const wouldCutOffWork = (): boolean => underWay.size > 0;

async function finishWork(): Promise<void> {
  while (wouldCutOffWork()) await Promise.all(underWay);
}

async function reloadWhenSaved(): Promise<void> {
  await finishWork();
  await saveUnsentText();
  reloadPage();
}

/** Loads the page anew, in the newest version that has arrived. Nothing typed or chosen is lost. */
export async function startAnew(): Promise<void> {
  await finishWork();
  await activateWaitingUpdate();
  await reloadWhenSaved();
  // Going back ends a reload. In Chromium one may also stay without an answer, when it only stops the old service worker.
  // Until the next, more may be typed and chosen.
  setTimeout(reloadWhenSaved, SECOND_RELOAD_MS);
}
