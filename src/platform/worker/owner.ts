import { listen, together } from "@/lib/listen";
import { isRecentBrowser } from "../browserFloor";
import { leaveGuard } from "../routing/historyTrack";
import { holdLock } from "./locks";

/** One page at a time owns the notebook. Any other waits, and may ask the owner to release it. */
export interface Ownership {
  /** Resolves once this page is the owner; rejects where the browser refuses locks. */
  granted: Promise<void>;
  /** Whether the browser keeps this page waiting for another one, as opposed to being slow to answer. */
  isQueued(): Promise<boolean>;
  /** Asks the owner to release the notebook, again and again until this page has it. */
  request(): void;
  /** Calls the listener at the first request of another page. It must end its work and call `release`. */
  onRequest(listener: () => void): void;
  /** Releases the notebook, or stops waiting for it: `granted` then never settles. */
  release(): void;
}

export type Obstacle = "insecure" | "unsupported";

const NAME = "orvelline.owner";
const TAKE_OVER_KEY = "orvelline.owner.ask";
// The owner may still be starting, or another waiting page may get the lock first.
const REPEAT_REQUEST_MS = 250;

/** What keeps this browser from holding a notebook at all, if anything does. */
export function findObstacle(): Obstacle | null {
  if (!globalThis.isSecureContext) return "insecure";
  const hasFiles = navigator.storage && "getDirectory" in navigator.storage;
  const complete = navigator.locks && hasFiles && "WebAssembly" in globalThis;
  return complete && isRecentBrowser() ? null : "unsupported";
}

export function claimOwnership(): Ownership {
  const channel = new BroadcastChannel(NAME);
  let releaseLock: (() => void) | null = null;
  let asking: ReturnType<typeof setInterval> | undefined;
  const waiting = new AbortController();
  const granted = holdLock(NAME, waiting.signal).then(
    (release) => {
      releaseLock = release;
      clearInterval(asking);
    },
    (error) => (waiting.signal.aborted ? new Promise<void>(() => {}) : Promise.reject(error)),
  );
  return {
    granted,
    async isQueued() {
      const { pending = [] } = await navigator.locks.query();
      return !releaseLock && pending.some(({ name }) => name === NAME);
    },
    request() {
      if (releaseLock || asking) return;
      channel.postMessage("let go");
      asking = setInterval(() => channel.postMessage("let go"), REPEAT_REQUEST_MS);
    },
    onRequest: (listener) => channel.addEventListener("message", listener, { once: true }),
    release() {
      waiting.abort();
      clearInterval(asking);
      releaseLock?.();
      channel.close();
    },
  };
}

/** Starts the page anew; with `takeOver` the new page at once requests the notebook from its owner. */
export function reloadPage({ takeOver = false } = {}): void {
  try {
    if (takeOver) sessionStorage.setItem(TAKE_OVER_KEY, "1");
  } catch {
    // The new page then offers the button once more.
  }
  location.reload();
}

/** Whether the page was reloaded with `takeOver`. Answers true once. */
export function reloadedToTakeOver(): boolean {
  try {
    const takeOver = sessionStorage.getItem(TAKE_OVER_KEY) !== null;
    sessionStorage.removeItem(TAKE_OVER_KEY);
    return takeOver;
  } catch {
    return false;
  }
}

/**
 * `suspend` runs when the browser freezes the page or puts it into its page cache; nothing asynchronous
 * runs after it. `wake` runs when such a page comes back. Returns a function that ends the listening.
 */
export function onSuspension({ suspend, wake }: { suspend(): void; wake(): void }): () => void {
  const ifKept = (listener: () => void) => (event: PageTransitionEvent) => event.persisted && listener();
  return together(
    listen(document, "freeze", suspend),
    listen(document, "resume", wake),
    listen(window, "pagehide", ifKept(suspend)),
    listen(window, "pageshow", ifKept(wake)),
  );
}

/** Starts the app anew at its home. Back doesn't lead to the screen that was open. */
export function loadHome(): void {
  leaveGuard(() => location.replace("/"));
}
