import { createStore, type Store } from "@/lib/store";
import { SCREEN_ADDRESSES } from "./screenAddresses";
import { hasRoom } from "./storage/roomLeft";

const updateWaiting = createStore(false);

/** True once a newer version of the app has been fetched whole and waits to be taken on. */
export const updateReady: Store<boolean> = updateWaiting;

const ACTIVATION_LIMIT_MS = 3000;

async function currentRegistration(): Promise<ServiceWorkerRegistration | undefined> {
  return navigator.serviceWorker?.getRegistration().catch(() => undefined);
}

function reachesState(worker: ServiceWorker, states: ServiceWorkerState[]): Promise<void> {
  return new Promise((resolve) => {
    worker.addEventListener("statechange", () => states.includes(worker.state) && resolve());
  });
}

/**
 * For the start of a page. From an entirely full disk Firefox can't start the service worker. It then loads the page
 * from the network, but when that happens twice to one worker, it deletes all that the site has stored. So a worker
 * that didn't serve this page and whose files can't be read goes at once; `keepAppOffline` registers it anew.
 */
export async function dropFailedWorker(): Promise<void> {
  const registration = await currentRegistration();
  // Without a full disk it is a reload past the worker, which must go on serving the app offline.
  if (registration?.active?.state !== "activated" || navigator.serviceWorker.controller) return;
  await caches.has("").catch(() => registration.unregister().catch(() => {}));
}

/**
 * Whether the server gave this page, as it does where a login returns to, although the service worker keeps one. It may be
 * newer, and a notebook that it opened could stay closed to the kept one, which is all there is offline.
 */
export async function isPastWorker(): Promise<boolean> {
  const { pathname, search } = location;
  const address = pathname + search;
  if (!navigator.serviceWorker?.controller || address === "/") return false;
  if (SCREEN_ADDRESSES.some((screen) => screen.test(address))) return false;
  // If the kept page is lost, the home comes from the server too, which may lead back here without end.
  const kept = await caches.match("/index.html", { ignoreSearch: true }).catch(() => undefined);
  return kept !== undefined;
}

async function registerWorker(): Promise<ServiceWorkerRegistration> {
  const registration = await navigator.serviceWorker.register("/sw.js");
  const watch = async () => {
    if (registration.installing) await reachesState(registration.installing, ["installed", "redundant"]);
    // The very first worker waits for a moment too, but with no older one active it is no update.
    if (registration.waiting && registration.active) updateWaiting.set(true);
  };
  registration.onupdatefound = watch;
  void watch();
  return registration;
}

/**
 * Has the worker fetch again what a cleaner has removed. A visit brings back only some of it, and never the app's page,
 * without which nothing starts offline.
 */
function replaceRemovedFiles({ active }: ServiceWorkerRegistration): void {
  if (!active) return;
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = async ({ data: removed }: MessageEvent<number>) => {
    port1.close();
    if (removed > 0 && (await hasRoom())) active.postMessage("replace removed files");
  };
  active.postMessage("count removed files", [port2]);
}

/** Keeps every file of the app for use offline, and watches for a newer version. */
export function keepAppOffline(): void {
  if (import.meta.env.DEV || !navigator.serviceWorker) return;
  registerWorker()
    .then(replaceRemovedFiles)
    .catch(() => {});
  // An installed app may run for weeks without a navigation, which is when browsers look by themselves. A first worker
  // that couldn't fetch every file has left no registration, so that one is made anew.
  document.addEventListener("visibilitychange", () => {
    if (document.visibilityState !== "visible") return;
    registerWorker()
      .then((registration) => registration.update())
      .catch(() => {});
  });
}

/**
 * Makes a waiting version the active one. True if it did: the page must then reload, as its own files are gone.
 * It first waits for the end of the page's `loads`: in Chromium a request starts the old worker again while that
 * is stopping, and the new one then has to wait for the next navigation.
 */
export async function activateWaitingUpdate(loads: readonly unknown[] = []): Promise<boolean> {
  const registration = await currentRegistration();
  const waiting = registration?.active && registration.waiting;
  if (!waiting) return false;
  await Promise.allSettled(loads);
  registration.active?.postMessage("give way");
  waiting.postMessage("take over");
  const settled = reachesState(waiting, ["activated", "redundant"]);
  await Promise.race([settled, new Promise((resolve) => setTimeout(resolve, ACTIVATION_LIMIT_MS))]);
  if (waiting.state === "activating" || waiting.state === "activated") return true;
  // The message can't be taken back. If the version changes later, this page has to offer a reload.
  void settled.then(() => waiting.state === "activated" && updateWaiting.set(true));
  return false;
}

/** Checks the server for a newer version now. If there is one, waits until it is fetched whole. */
export async function fetchUpdate(): Promise<void> {
  const registration = await currentRegistration();
  await registration?.update().catch(() => {});
  if (registration?.installing) await reachesState(registration.installing, ["installed", "redundant"]);
}

/** Asks the browser not to evict the notebook when the device runs short of space. */
export function askToKeepData(): void {
  navigator.storage?.persist?.().catch(() => {});
}
