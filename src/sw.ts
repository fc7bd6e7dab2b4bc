import {
  cleanupOutdatedCaches,
  PrecacheController,
  type PrecacheEntry,
  PrecacheRoute,
} from "workbox-precaching";
import { NavigationRoute, registerRoute, setCatchHandler } from "workbox-routing";
import { LATEST_SCHEMA_VERSION } from "./database/migrations/latestVersion";
import { SCREEN_ADDRESSES } from "./platform/screenAddresses";
import { PAGE_PATH, PICTURE_PATH, SHARE_PATH } from "./platform/serverPaths";
import { isDataKept } from "./platform/storage/indexedStore";
import { readPostedShare } from "./platform/storage/postedShare";
import { holdShares } from "./platform/storage/sharesInMemory";
import { storedShares } from "./platform/storage/storedShares";

/** One that holds the worker awake until its work is done. */
type LastingEvent = Event & { waitUntil(work: Promise<unknown>): void };

declare const self: EventTarget & {
  /** Every file of the build, written in by the build. */
  __WB_MANIFEST: PrecacheEntry[];
  skipWaiting(): Promise<void>;
  clients: { claim(): Promise<void> };
  registration: ServiceWorkerRegistration;
};

/** The folder of the large fonts that few people need. Its files are named after their content. */
const ON_USE = "assets/on-use/";
const ON_USE_CACHE = "kept-on-use";

const files = self.__WB_MANIFEST;
const offlineFiles = files.filter(({ url }) => !url.startsWith(ON_USE));

/**
 * Once the login at a proxy has run out, its page comes in the place of any file, so a page counts only if it starts this
 * very build. Checksums refuse what else isn't the build's. The app's page has none: some proxies add to every page.
 */
async function isOwn(response: Response): Promise<boolean> {
  if (!response.headers.get("Content-Type")?.startsWith("text/html")) return true;
  const page = await response.clone().text();
  const namesFirstScript = files.some(({ url }) => /^assets\/index-.*\.js$/.test(url) && page.includes(url));
  return namesFirstScript && page.includes('id="app"');
}

/** Each version leaves an empty cache, which tells the others by its name which notebook it has opened. */
const SCHEMA = "schema-";

const leaveSchema = () => caches.open(SCHEMA + LATEST_SCHEMA_VERSION).catch(() => {});

/** An older version may come back from a proxy's cache or another computer. It couldn't open a newer notebook. */
async function opensNotebook(): Promise<boolean> {
  const names = await caches.keys();
  return !names.some((name) => Number(name.split(SCHEMA)[1]) > LATEST_SCHEMA_VERSION);
}

const offline = new PrecacheController({
  plugins: [
    {
      cacheWillUpdate: async ({ response }) =>
        response.ok && (await isOwn(response)) && (await opensNotebook()) ? response : null,
      // Earlier versions kept whatever came.
      cachedResponseWillBeUsed: async ({ cachedResponse: kept }) =>
        kept && (await isOwn(kept)) ? kept : null,
    },
  ],
});
offline.addToCacheList(offlineFiles);

/**
 * The library's own way, one after another, takes longer than many a first visit. With many more, a screen that is opened
 * meanwhile waits for seconds on a phone's line.
 */
const AT_ONCE = 8;

async function keep(file: PrecacheEntry, cache: RequestCache, event: LastingEvent): Promise<void> {
  const request = new Request(file.url, {
    integrity: file.integrity,
    cache,
    // What the page asks for meanwhile goes first.
    priority: "low",
    // Chromium lets a worker that is being installed make only three other requests at once.
    keepalive: true,
  });
  await Promise.all(offline.strategy.handleAll({ event, request }));
}

async function keepAll(wanted: readonly PrecacheEntry[], event: LastingEvent): Promise<void> {
  const missing = new Set(wanted);
  const waiting = wanted.values();
  async function keepSome() {
    for (const file of waiting) {
      await keep(file, file.revision ? "reload" : "default", event);
      missing.delete(file);
    }
  }
  // Each ends with its first failure, so that a login page or a busy server isn't asked for every file.
  await Promise.allSettled(Array.from({ length: AT_ONCE }, keepSome));
  // The browser's own cache may hold what a proxy cut short or sent elsewhere, and would give it again each time.
  for (const file of missing) await keep(file, "reload", event);
}

async function removedFiles(): Promise<PrecacheEntry[]> {
  const cache = await caches.open(offline.strategy.cacheName);
  const kept = new Set((await cache.keys()).map(({ url }) => url));
  return offlineFiles.filter(({ url }) => !kept.has(offline.getCacheKeyForURL(url) ?? ""));
}

async function keepOfflineFiles(event: LastingEvent): Promise<void> {
  await keepAll(offlineFiles, event);
  // When an earlier release takes over in the middle of an installation, it keeps only its own.
  for (const file of await removedFiles()) await keep(file, "reload", event);
  // Where every file was still kept, nothing has asked this yet.
  if (!(await opensNotebook())) throw new Error("A newer version has opened the notebook.");
}

async function fetchRemovedFiles(): Promise<void> {
  await leaveSchema();
  // The server has only the newer version's files. It keeps them all before it takes over.
  if (self.registration.installing || self.registration.waiting) return;
  const [first, ...others] = await removedFiles();
  if (!first) return;
  // Else the library wouldn't keep the app's page, which has no checksum.
  const event = Object.assign(new Event("install"), { waitUntil() {} });
  // Behind a login that has run out, or with a newer version on the server, it ends with this one request.
  await keep(first, "reload", event);
  await keepAll(others, event);
}

let fetching: Promise<void> | undefined;

/** The page may start anew while these files are still on their way. */
function replaceRemovedFiles(): Promise<void> {
  fetching ??= fetchRemovedFiles().finally(() => {
    fetching = undefined;
  });
  return fetching;
}

async function keepOnUse(request: Request): Promise<Response> {
  const cache = await caches.open(ON_USE_CACHE);
  const kept = await cache.match(request.url);
  if (kept && (await isOwn(kept))) return kept;
  const integrity = files.find(({ url }) => request.url.endsWith(`/${url}`))?.integrity;
  // A PDF can do without a font, but not with a login page as one.
  const response = await unlessReplaced(fetch(request.url, { integrity }));
  // On a full disk the file still serves this once.
  if (response.ok) await cache.put(request.url, response.clone()).catch(() => {});
  return response;
}

async function dropOutdatedOnUse(): Promise<void> {
  const cache = await caches.open(ON_USE_CACHE);
  const current = new Set(files.map(({ url }) => `/${url}`));
  for (const request of await cache.keys()) {
    if (!current.has(new URL(request.url).pathname)) await cache.delete(request);
  }
}

/**
 * Removes what this version doesn't use, unless a newer one is being installed: its files lie in the same caches, and it
 * removes the rest when it takes over.
 */
function dropOutdated(event: LastingEvent): void {
  if (self.registration.installing || self.registration.waiting) return;
  void offline.activate(event);
  void dropOutdatedOnUse();
}

/** Rejects once a newer version is to take over, which it can't while a page still waits for this one's answer. */
const replaced = new Promise<never>((_, reject) => {
  self.addEventListener("message", (event) => (event as MessageEvent).data === "give way" && reject());
});
replaced.catch(() => {});

/** What the server answers, unless this version is replaced before all of it has come. */
async function unlessReplaced(asked: Promise<Response>): Promise<Response> {
  const whole = asked.then(async (response) => {
    await response.clone().blob();
    return response;
  });
  // A rejection would have it fetched again unchecked.
  return Promise.race([whole, replaced]).catch(() => Response.error());
}

/**
 * Where a proxy wants a password that the browser has forgotten, a request of the page's own has the browser ask for it,
 * which takes the focus from whoever is typing.
 */
async function askServer({ request }: { request: Request }): Promise<Response> {
  const { url, method, headers, signal } = request;
  const body = method === "POST" ? await request.text() : undefined;
  return unlessReplaced(fetch(url, { method, headers, body, signal }));
}

const shares = holdShares(self);

/** The page that opens finds the share, and asks where it is to go. */
async function receiveShare(request: Request, event: LastingEvent): Promise<Response> {
  const share = await readPostedShare(request);
  const isStored = (await isDataKept()) && (await storedShares.add(share));
  if (!isStored) event.waitUntil(shares.hold(share));
  return Response.redirect(SHARE_PATH, 303);
}

registerRoute(
  ({ sameOrigin, url }) => sameOrigin && url.pathname === SHARE_PATH,
  ({ request, event }) => receiveShare(request, event),
  "POST",
);
registerRoute(({ sameOrigin, url }) => sameOrigin && url.pathname === PAGE_PATH, askServer, "POST");
registerRoute(({ sameOrigin, url }) => sameOrigin && url.pathname === PICTURE_PATH, askServer);
registerRoute(new PrecacheRoute(offline));
registerRoute(
  ({ sameOrigin, url }) => sameOrigin && url.pathname.startsWith(`/${ON_USE}`),
  ({ request }) => keepOnUse(request),
);
cleanupOutdatedCaches();
registerRoute(
  new NavigationRoute(offline.createHandlerBoundToURL("/index.html"), { allowlist: SCREEN_ADDRESSES }),
);
// On a full disk Firefox can't read the cache, and deletes the site's data when a navigation fails for that.
setCatchHandler(({ request }) => fetch(request));

self.addEventListener("install", (event) =>
  (event as LastingEvent).waitUntil(keepOfflineFiles(event as LastingEvent)),
);

// A new version waits until the page that owns the notebook says so: taking over removes the old files.
self.addEventListener("message", (event) => {
  if ((event as MessageEvent).data === "take over") void self.skipWaiting();
});

self.addEventListener("message", (event) => {
  const { data, ports } = event as MessageEvent;
  if (data === "count removed files")
    void removedFiles().then(
      ({ length }) => ports[0]?.postMessage(length),
      () => {},
    );
  // A newer version can't take over before this has ended.
  if (data === "replace removed files")
    (event as LastingEvent).waitUntil(Promise.race([replaceRemovedFiles(), replaced]).catch(() => {}));
});

self.addEventListener("activate", (event) => dropOutdated(event as LastingEvent));
// So that the very first visit already works offline.
self.addEventListener("activate", () => void self.clients.claim());
self.addEventListener("activate", () => void leaveSchema());
