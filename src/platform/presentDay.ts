import { createSignal, together } from "@/lib/listen";
import type { Store } from "@/lib/store";
import { appState } from "./appState";
import { systemTimers } from "./timers";

const MINUTE_MS = 60_000;

/** Never further off than a minute: no event tells of a new time zone, and timers stand still while a computer sleeps. */
function untilNextLook(): number {
  const now = Date.now();
  return Math.min(MINUTE_MS, new Date(now).setHours(24, 0, 0, 0) - now);
}

const looks = createSignal(() => {
  let cancel = () => {};
  function look(): void {
    cancel();
    if (appState.getSnapshot() === "active") cancel = systemTimers.after(untilNextLook(), look);
    looks.emit();
  }
  look();
  return together(appState.subscribe(look), () => cancel());
});

/**
 * The noon of the present day by the device's clock and time zone, for texts that are relative to it. Its
 * listeners are called more often than it changes, which costs React no draw.
 */
export const presentNoon: Store<number> = {
  subscribe: looks.subscribe,
  getSnapshot: () => new Date().setHours(12, 0, 0, 0),
};
