import { isAtOrBelow, storedUri } from "./addresses";
import { createBlobUrl } from "./blobUrl";
import { heldFile } from "./heldFiles";
import { onFileChange, readFile } from "./pageFiles";

/** Unused ones are kept, so that a row which returns is drawn at once, from the browser's decoded picture. */
const MAX_UNUSED = 200;

interface Entry {
  uri: string;
  users: number;
  made: Promise<string | null>;
  url?: string;
}

/** In the order of their last use. */
const entries = new Map<string, Entry>();

const keyOf = (uri: string, mimeType = "") => `${mimeType} ${uri}`;

const revoke = (entry: Entry) => void entry.made.then((url) => url && URL.revokeObjectURL(url));

/** One that is still shown is revoked when its last user leaves. */
function drop(key: string, entry: Entry): void {
  if (entries.get(key) !== entry) return;
  entries.delete(key);
  if (entry.users === 0) revoke(entry);
}

function dropUnused(keep: number): void {
  const unused = [...entries].filter(([, entry]) => entry.users === 0);
  for (const [key, entry] of unused.slice(0, Math.max(0, unused.length - keep))) drop(key, entry);
}

onFileChange((changedUri) => {
  for (const [key, entry] of entries) if (isAtOrBelow(storedUri(entry.uri), changedUri)) drop(key, entry);
});

function createEntry(key: string, uri: string, mimeType?: string): Entry {
  const entry: Entry = {
    uri,
    users: 0,
    made: readFile(uri).then((file) => {
      if (file) entry.url = createBlobUrl(file, mimeType);
      else drop(key, entry);
      return entry.url ?? null;
    }),
  };
  return entry;
}

export interface ObjectUrl {
  /** Null when the file is missing. */
  url: Promise<string | null>;
  release(): void;
}

/** What an `<img>` or a `<video>` can show a file by, until it is released. Libraries get the file itself. */
export function openObjectUrl(uri: string, mimeType?: string): ObjectUrl {
  const key = keyOf(uri, mimeType);
  const entry = entries.get(key) ?? createEntry(key, uri, mimeType);
  entries.delete(key);
  entries.set(key, entry);
  entry.users += 1;
  let released = false;
  return {
    url: entry.made,
    release() {
      if (released) return;
      released = true;
      if (--entry.users > 0) return;
      if (entries.get(key) !== entry) revoke(entry);
      // The URL of a held file would keep its bytes in memory.
      else if (heldFile(uri) !== undefined) drop(key, entry);
      else if (entries.size > MAX_UNUSED) dropUnused(MAX_UNUSED);
    },
  };
}

/** The URL if it is there already. It stays valid only for whoever goes on to open it. */
export const peekObjectUrl = (uri: string, mimeType?: string): string | undefined =>
  entries.get(keyOf(uri, mimeType))?.url;

/** Revokes all that nothing shows. */
export const clearObjectUrls = (): void => dropUnused(0);
