import { createStore } from "@/lib/store";
import { Storage } from "@/platform/storage/keyValue";
import { isPublicChannel } from "./flags";

export const UNLOCK_PRESSES = 5;
export const UNLOCK_WINDOW_MS = 10_000;

const UNLOCKED_KEY = "orvelline.diagnostics.unlocked";

export interface DiagnosticsAccessStore {
  read(): boolean;
  write(unlocked: boolean): void;
}

export type DiagnosticsPressOutcome = "unlocked" | "locked" | null;

export interface DiagnosticsAccess {
  isUnlocked(): boolean;
  subscribe(listener: () => void): () => void;
  /** Registers a press at that time. A full run of presses toggles the lock and answers its new state. */
  press(at: number): DiagnosticsPressOutcome;
}

export function createDiagnosticsAccess(store: DiagnosticsAccessStore): DiagnosticsAccess {
  const unlocked = createStore(store.read());
  let presses: number[] = [];
  return {
    isUnlocked: unlocked.getSnapshot,
    subscribe: unlocked.subscribe,
    press(at) {
      presses = [...presses.filter((time) => at - time <= UNLOCK_WINDOW_MS), at];
      if (presses.length < UNLOCK_PRESSES) return null;
      presses = [];
      const next = !unlocked.getSnapshot();
      store.write(next);
      unlocked.set(next);
      return next ? "unlocked" : "locked";
    },
  };
}

const access = createDiagnosticsAccess({
  read() {
    try {
      return Storage.getItemSync(UNLOCKED_KEY) === "1";
    } catch {
      return false;
    }
  },
  write(unlocked) {
    try {
      Storage.setItemSync(UNLOCKED_KEY, unlocked ? "1" : "0");
    } catch {
      // The toggle still holds until the page ends.
    }
  },
});

/** The state of the device's lock, whatever the channel. */
export const diagnosticsUnlocked = access.isUnlocked;

export const subscribeDiagnosticsAccess = access.subscribe;

export function registerDiagnosticsPress(at = Date.now()): DiagnosticsPressOutcome {
  return access.press(at);
}

/** True on a public channel while the lock is closed. */
export function diagnosticsBlocked(): boolean {
  return isPublicChannel() && !diagnosticsUnlocked();
}
