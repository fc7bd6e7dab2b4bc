import { listen, together } from "@/lib/listen";
import { whenFocusRests } from "../input/focus";
import { keysLeadNow } from "../input/whoLeads";
import { systemTimers } from "../timers";
import type { RouteEntry } from "./router";

/** What one entry of the browser's history holds. */
export interface HistorySlot {
  /** The stack of screens as it stands at this entry. */
  entries: readonly RouteEntry[];
  /** A guard repeats the entry before it. It is there for the back button to take. */
  guard: boolean;
}

export interface Travel {
  /** Where the person arrived. */
  slot: HistorySlot;
  /** Negative for Back. */
  steps: number;
  alreadyShown: boolean;
}

/** The browser drops a traversal without a word when its target is gone: it keeps only some fifty entries. */
const TRAVERSAL_TIMEOUT_MS = 2000;

/** A travel back that begins soon after `beforeunload` would end the reload, the app's own or the person's. */
const RELOAD_BEGINS_MS = 1000;

/**
 * Where keys or a screen reader lead. Unlike Firefox, Chromium tells a reader nothing of a focus that moves while the
 * history travels, or shortly before.
 */
const travelMutesFocus = () => keysLeadNow() && "userAgentData" in navigator;

/** Keys that Chromium doesn't count as a person's action. */
const IDLE_KEY = /^(Escape|Shift|Control|Alt|AltGraph|Meta|CapsLock)$/;

const positionOf = (slot: HistorySlot) => slot.entries.length - (slot.guard ? 0 : 1);
const identityOf = (slot: HistorySlot) => JSON.stringify(slot);

/** The slots of a stack, from the app's first history entry on. */
export function slotsOf(entries: readonly RouteEntry[], guard: boolean): HistorySlot[] {
  const slots = entries.map((_, index) => ({ entries: entries.slice(0, index + 1), guard: false }));
  return guard ? [...slots, { entries, guard }] : slots;
}

/** What the current history entry holds; null when the app didn't write it. */
export function currentSlot(): HistorySlot | null {
  const slot: HistorySlot | undefined = history.state?.orvelline;
  return Array.isArray(slot?.entries) && slot.entries.length > 0 ? slot : null;
}

let leavesGuard = false;

/**
 * For a page that is about to make way for another: steps back from a guard first, or the other would take only the
 * guard's place, and the screen beneath would come again with Back.
 */
export function leaveGuard(leave: () => void): void {
  if (!currentSlot()?.guard) return void leave();
  leavesGuard = true;
  const go = () => {
    stop();
    leave();
  };
  const stop = together(listen(window, "popstate", go), systemTimers.after(TRAVERSAL_TIMEOUT_MS, go));
  history.back();
}

export interface HistoryTrack {
  /** Brings the history to the wanted slots, once the running task has made all its changes. */
  follow(): void;
  /** Goes back out of the app, where the browser has something before it. */
  leave(): void;
  stop(): void;
}

/**
 * Keeps the browser's history equal to a list of slots. Writing is immediate and travelling isn't, so it makes
 * one move at a time and looks anew at what is wanted after each.
 */
export function trackHistory(owner: {
  wanted(): HistorySlot[];
  addressOf(slot: HistorySlot): string;
  /** The person went back or forward. */
  onTravel(travel: Travel): void;
}): HistoryTrack {
  const found = currentSlot();
  /** What the history holds as far as is known, the entries ahead included; null for one that isn't ours. */
  let written: (string | null)[] = found ? slotsOf(found.entries, found.guard).map(identityOf) : [null];
  let position = written.length - 1;
  let traversal: { target: number; cancelTimeout(): void } | null = null;
  /** Something was pressed since the last push or travel, so Chromium's back button won't skip this entry after a push. */
  let pressed = false;
  /** Ends the wait of a travel for the focus to rest. */
  let stopWaiting: (() => void) | null = null;
  /** There while the page may be about to go; it ends that time. */
  let stopLeaving: (() => void) | null = null;
  let scheduled = false;

  function travelTo(target: number): void {
    const cancelTimeout = systemTimers.after(TRAVERSAL_TIMEOUT_MS, () => {
      traversal = null;
      // The entry that we are stuck on takes the place of the one that is gone.
      written = target < position ? [...written.slice(0, target), null] : written.slice(0, position + 1);
      position = written.length - 1;
      reconcile();
    });
    traversal = { target, cancelTimeout };
    history.go(target - position);
  }

  function write(slot: HistorySlot): void {
    const at = positionOf(slot);
    const pushing = at > position;
    history[pushing ? "pushState" : "replaceState"]({ orvelline: slot }, "", owner.addressOf(slot));
    if (pushing) {
      written.length = at;
      pressed = false;
    }
    written[at] = identityOf(slot);
    position = at;
  }

  /** Writes what it can without travelling, and answers where to travel next. */
  function writeFromHere(): number {
    const wanted = owner.wanted();
    for (const [at, slot] of wanted.entries()) {
      // An entry that is still there is travelled to, and changed there, not pushed again: after a push without a
      // press, Chromium's back button skips the whole app.
      if (written[at] === identityOf(slot)) continue;
      const pushes = at > position && (pressed || at >= written.length);
      const writableFrom = pushes ? at - 1 : at;
      if (position !== writableFrom) return writableFrom;
      write(slot);
    }
    return wanted.length - 1;
  }

  function reconcile(mutesFocus = travelMutesFocus()): void {
    if (traversal) return;
    // What lies ahead is pushed anew, which mutes nothing.
    if (mutesFocus && pressed) written.length = position + 1;
    const target = writeFromHere();
    if (target === position || (stopLeaving && target < position)) return;
    // A way forward to what is open can't wait: the next Back would leave the app past it, if this is its first entry.
    const isOpen = written[target] === owner.wanted().map(identityOf)[target];
    if (!mutesFocus || (target > position && isOpen)) return void travelTo(target);
    // Until then the history is behind, as it is during a travel.
    stopWaiting ??= whenFocusRests(() => {
      stopWaiting = null;
      reconcile(false);
    });
  }

  function dropTravel(): void {
    scheduled = false;
    stopWaiting?.();
    stopWaiting = null;
  }

  function follow(): void {
    if (scheduled) return;
    scheduled = true;
    queueMicrotask(() => {
      if (!scheduled) return;
      scheduled = false;
      reconcile();
    });
  }

  const stopListening = together(
    listen<PopStateEvent>(window, "popstate", onPopState),
    listen(window, "beforeunload", onBeforeUnload),
    listen<KeyboardEvent>(window, ["keydown", "click"], onPress, { capture: true, passive: true }),
  );
  function stay(): void {
    stopLeaving?.();
    stopLeaving = null;
    follow();
  }
  function onBeforeUnload(): void {
    stopLeaving?.();
    // The page stays where the link was to a download or another app.
    stopLeaving = systemTimers.after(RELOAD_BEGINS_MS, stay);
  }
  function onPress({ isTrusted, key }: KeyboardEvent): void {
    if (isTrusted && !IDLE_KEY.test(key)) pressed = true;
  }
  function onPopState(event: PopStateEvent): void {
    if (leavesGuard) return;
    pressed = false;
    const expected = traversal?.target ?? position;
    traversal?.cancelTimeout();
    traversal = null;
    stay();
    const slot = currentSlot();
    if (!slot) {
      // A fragment was typed into the address, which adds an entry.
      written = [...written.slice(0, position + 1), null];
      position += 1;
      return;
    }
    position = positionOf(slot);
    written[position] = identityOf(slot);
    if (position === expected) return;
    owner.onTravel({ slot, steps: position - expected, alreadyShown: event.hasUAVisualTransition === true });
  }

  // The screens stay mounted and keep their own places.
  history.scrollRestoration = "manual";
  follow();

  return {
    follow,
    leave() {
      // Restoring the guard now would hold the person in the app.
      dropTravel();
      history.back();
    },
    stop() {
      dropTravel();
      stopLeaving?.();
      traversal?.cancelTimeout();
      stopListening();
    },
  };
}
