import { timelineBenchmarkEnabled } from "@/platform/developmentSettings";
import { Storage } from "@/platform/storage/keyValue";

/** Where conversations are kept besides the app's own storage: "local" is a folder that the person chose. */
export type StorageMode = "local" | "cloud" | "undecided";

/** The guided first conversation and the step that it has reached. */
export interface GuideRecord {
  conversationId: string;
  step: string;
}

const DONE = "orvelline.onboarding.done";
const STORAGE_MODE = "orvelline.storage.mode";
const GUIDE = "orvelline.guide";
const GUIDE_SAID = "orvelline.guide.said";
const FIRST_CHAT = "orvelline.onboarding.chat";
const SHEET = "orvelline.onboarding.sheet";
const REPLAY = "orvelline.onboarding.replay";

// No caller handles an error of these preferences: what can't be read is absent, and a failed write is ignored.

function read(key: string): string | null {
  try {
    return Storage.getItemSync(key);
  } catch {
    return null;
  }
}

function readJson(key: string): unknown {
  try {
    return JSON.parse(read(key) ?? "null");
  } catch {
    return null;
  }
}

function write(key: string, value: string | null): void {
  try {
    if (value === null) Storage.removeItemSync(key);
    else Storage.setItemSync(key, value);
  } catch {
    // The first launch goes on; at worst it is offered again.
  }
}

export const readOnboardingDone = (): boolean => read(DONE) === "1";
export const writeOnboardingDone = (done: boolean): void => write(DONE, done ? "1" : "0");

export function readStorageMode(): StorageMode {
  const mode = read(STORAGE_MODE);
  return mode === "local" || mode === "cloud" ? mode : "undecided";
}
export function writeStorageMode(mode: StorageMode): void {
  // A choice made in the benchmark's database would end the notebook's folder copy without a word.
  if (!timelineBenchmarkEnabled) write(STORAGE_MODE, mode);
}

export function readGuide(): GuideRecord | null {
  const { conversationId, step }: Record<string, unknown> = Object(readJson(GUIDE));
  return typeof conversationId === "string" && typeof step === "string" ? { conversationId, step } : null;
}
export function writeGuide(guide: GuideRecord | null): void {
  write(GUIDE, guide && JSON.stringify({ conversationId: guide.conversationId, step: guide.step }));
}

/** The keys of the lines that the guide has posted. */
export function readGuideSaid(): string[] {
  const keys = readJson(GUIDE_SAID);
  return Array.isArray(keys) ? keys.filter((key) => typeof key === "string") : [];
}
export const writeGuideSaid = (keys: readonly string[]): void => write(GUIDE_SAID, JSON.stringify(keys));

/** The conversation that waits for the very first note. */
export const readFirstChatId = (): string | null => read(FIRST_CHAT) || null;
export function writeFirstChatId(id: string | null): void {
  firstChatIsNew = Boolean(id);
  write(FIRST_CHAT, id || null);
}

let firstChatIsNew = false;
/** Whether this very page has made the first conversation. After a restart it is one like any other to look at. */
export const isFirstChatNew = (): boolean => firstChatIsNew;

export const readIntroSheetPending = (): boolean => read(SHEET) === "1";
export const writeIntroSheetPending = (pending: boolean): void => write(SHEET, pending ? "1" : null);

export const readIntroReplay = (): boolean => read(REPLAY) === "1";
/** Notifies no listener. */
export const writeIntroReplay = (requested: boolean): void => write(REPLAY, requested ? "1" : null);

const replayListeners = new Set<() => void>();

/** Stores the request, so that a home that isn't mounted yet finds it, and then notifies the listeners. */
export function requestIntroReplay(): void {
  writeIntroReplay(true);
  for (const listener of [...replayListeners]) listener();
}

export function subscribeIntroReplay(listener: () => void): () => void {
  replayListeners.add(listener);
  return () => void replayListeners.delete(listener);
}
