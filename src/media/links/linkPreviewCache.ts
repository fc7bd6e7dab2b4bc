import { Storage } from "@/platform/storage/keyValue";
import type { PageReader } from "@/platform/webPages";
import type { LinkPreview } from "./parseLinkPreview";

const PREFIX = "orvelline.linkpreview.v3.";
const LEGACY_PREFIX = "orvelline.linkpreview.v2.";
const INDEX = "index";
const MAX_STORED = 300;
/** The store is small, and unsent text needs it too: no page may fill it with an endless picture address. */
const MAX_STORED_LENGTH = 4000;
const PREVIEW_LIFE_MS = 1_209_600_000;
const MISS_LIFE_MS = 21_600_000;

interface LinkPreviewCacheEntry {
  /** When the load was asked for. */
  at: number;
  preview: LinkPreview | null;
}

const memory = new Map<string, LinkPreviewCacheEntry>();
/** Addresses for which the store has been asked in vain. */
const notStored = new Set<string>();
const inFlight = new Map<string, Promise<LinkPreview | null>>();
let legacyRemoved = false;
let lastUnanswered = false;

function storedEntry(url: string): LinkPreviewCacheEntry | null {
  try {
    const entry = JSON.parse(Storage.getItemSync(PREFIX + url) ?? "null");
    return typeof entry?.at === "number" && typeof entry.preview === "object" ? entry : null;
  } catch {
    return null;
  }
}

/** The addresses that have an entry, the oldest first. Throws when the list is damaged. */
const readIndex = (prefix: string): string[] => JSON.parse(Storage.getItemSync(prefix + INDEX) ?? "[]");

function removeStored(prefix: string, urls: string[]): void {
  for (const url of urls) Storage.removeItemSync(prefix + url);
}

function removeLegacyEntries(): void {
  if (legacyRemoved) return;
  legacyRemoved = true;
  try {
    removeStored(LEGACY_PREFIX, [...readIndex(LEGACY_PREFIX), INDEX]);
  } catch {
    // Nothing reads them.
  }
}

function writeCache(url: string, entry: LinkPreviewCacheEntry): void {
  memory.set(url, entry);
  removeLegacyEntries();
  const text = JSON.stringify(entry);
  if (!entry.preview || text.length > MAX_STORED_LENGTH) return;
  try {
    // The index first: an entry that it doesn't list could never be removed.
    const urls = [...readIndex(PREFIX).filter((listed) => listed !== url), url];
    removeStored(PREFIX, urls.slice(0, -MAX_STORED));
    Storage.setItemSync(PREFIX + INDEX, JSON.stringify(urls.slice(-MAX_STORED)));
    Storage.setItemSync(PREFIX + url, text);
  } catch {
    // The entry in memory serves until the page ends.
  }
}

/** Null for a page that is known to have no preview; nothing when that isn't known. Cheap enough for drawing. */
export function cachedLinkPreview(url: string, now = Date.now()): LinkPreview | null | undefined {
  const entry = memory.get(url) ?? (notStored.has(url) ? null : storedEntry(url));
  if (entry && now - entry.at <= (entry.preview ? PREVIEW_LIFE_MS : MISS_LIFE_MS)) {
    memory.set(url, entry);
    return entry.preview;
  }
  notStored.add(url);
  return undefined;
}

async function fetchAndKeep(url: string, readPage: PageReader | undefined, at: number) {
  const preview = await import("./fetchLinkPreview").then(
    ({ fetchLinkPreview }) => fetchLinkPreview(url, readPage),
    () => "unanswered" as const,
  );
  lastUnanswered = preview === "unanswered";
  if (preview === "unanswered") return null;
  writeCache(url, { at, preview });
  return preview;
}

/** All who ask for an address share one fetch. Never rejects. */
export function loadLinkPreview(
  url: string,
  readPage?: PageReader,
  at = Date.now(),
): Promise<LinkPreview | null> {
  const cached = cachedLinkPreview(url, at);
  if (cached !== undefined) return Promise.resolve(cached);
  const load = inFlight.get(url) ?? fetchAndKeep(url, readPage, at).finally(() => inFlight.delete(url));
  inFlight.set(url, load);
  return load;
}

/** Whether the last load found no server to ask, so that the next will hardly bring a preview. */
export const previewsOutOfReach = (): boolean => lastUnanswered;

/** The characters that the cache holds in the store. Throws when its index is damaged. */
export function measureLinkPreviewCache(): number {
  const keys = [INDEX, ...readIndex(PREFIX)];
  return keys.reduce((sum, key) => sum + (Storage.getItemSync(PREFIX + key)?.length ?? 0), 0);
}

/** Throws, and changes nothing, when the index is damaged. A running load still writes its result. */
export function clearLinkPreviewCache(): void {
  const keys = [...readIndex(PREFIX), INDEX];
  memory.clear();
  notStored.clear();
  removeStored(PREFIX, keys);
}
