import { snapOffset } from "@/domain";
import type { PortableRow } from "../snapshot/document";
import { byColumns, numberOf, textOf } from "../snapshot/values";

export const CONVERSATIONS_DIRECTORY = "Conversations";
export const ATTACHMENTS_DIRECTORY = "Attachments";
export const UNTITLED = "Untitled";

const TITLE_UNITS = 60;
const ATTACHMENT_NAME_UNITS = 80;
const ID_PREFIX = 8;
/** A disk takes 255 bytes, and the browser adds an ending of its own while it writes. */
const NAME_BYTES = 240;

// A browser refuses all of these in a real folder, and one such name would end every save.
const RESERVED = /[\\/:*?"<>|\p{Cc}]/gu;
const INVISIBLE = /[\p{Cf}\p{Cs}\p{Noncharacter_Code_Point}]/gu;
const REFUSED_END = /[. ~]+$/;
const SHORTCUT_ENDING = /\.(lnk|url|scf|\{[^.]*\})$/i;
const ENDING = /\.[a-z0-9]{1,8}$/i;

const utf8 = new TextEncoder();

/** Of a name that is too long, the part before `keptEnd` is cut. */
function safeName(name: string, maxUnits: number, maxBytes: number, keptEnd?: RegExp): string {
  const cleaned = name
    .replace(RESERVED, " ")
    .replace(INVISIBLE, "")
    .replace(/\s+/g, " ")
    .trim()
    .replace(/^\.+/, "");
  const ending = (keptEnd && cleaned.match(keptEnd)?.[0]) ?? "";
  const stem = cleaned.slice(0, cleaned.length - ending.length);
  const cut = stem.slice(0, snapOffset(stem, maxUnits - ending.length, "down"));
  const { read } = utf8.encodeInto(cut, new Uint8Array(maxBytes - ending.length));
  return (cut.slice(0, read) + ending).replace(REFUSED_END, "").replace(SHORTCUT_ENDING, " $1").trim();
}

/** The title as it may stand in a file name. */
export function safeTitle(title: string | null): string {
  return safeName(title ?? "", TITLE_UNITS, NAME_BYTES) || UNTITLED;
}

function prefixedName(prefix: string, displayName: string, keptEnd?: RegExp): string {
  const name = safeName(displayName, ATTACHMENT_NAME_UNITS, NAME_BYTES - prefix.length - 1, keptEnd);
  return `${prefix}-${name || "file"}`;
}

export const attachmentFileName = (id: string, displayName: string): string =>
  prefixedName(id.slice(0, ID_PREFIX), displayName, ENDING);

/** For an attachment whose usual name is taken. */
const ownFileName = (id: string, displayName: string): string => prefixedName(id, displayName, ENDING);

/** All names under which an attachment may lie in a copy, the surest first. Earlier versions cut off a long one's ending. */
export const possibleFileNames = (id: string, displayName: string): string[] =>
  [ENDING, undefined].flatMap((keptEnd) =>
    [id, id.slice(0, ID_PREFIX)].map((prefix) => prefixedName(prefix, displayName, keptEnd)),
  );

/** Equal for two names that some disk takes for one file. */
export const foldedName = (name: string): string => name.normalize().toLowerCase();

/**
 * Finds a name as a directory lists it, which may have it in other case or with its accented letters taken apart. Each
 * is found by itself first, since some disks hold two forms side by side.
 */
export function listedForm(listed: readonly string[]): (name: string) => string {
  const keys = [foldedName, (name: string) => name.normalize(), (name: string) => name];
  const byKey = new Map(keys.flatMap((keyOf) => listed.map((name) => [keyOf(name), name] as const)));
  return (name) => byKey.get(name) ?? byKey.get(name.normalize()) ?? byKey.get(foldedName(name)) ?? name;
}

/**
 * The file name of each conversation by its id. Of two with one name, the older keeps it. One that is `listed` in other
 * case stays as it is there, so that no disk ever holds two of our files that differ in case alone.
 */
export function conversationFileNames(
  conversations: readonly PortableRow[],
  listed: readonly string[] = [],
  takenByOthers: readonly string[] = [],
): Map<string, string> {
  const taken = new Set(takenByOthers.map(foldedName));
  const asListed = listedForm(listed);
  const names = new Map<string, string>();
  for (const row of conversations.toSorted(byColumns("created_at_ms", "id"))) {
    const id = textOf(row.id);
    const day = new Date(numberOf(row.created_at_ms)).toISOString().slice(0, 10);
    const stem = `${day} ${safeTitle(textOf(row.title))}`;
    // A restored id can be any text.
    const ownName = () => `${stem} ${safeTitle(id.slice(0, ID_PREFIX))}.md`;
    const name = taken.has(foldedName(`${stem}.md`)) ? ownName() : `${stem}.md`;
    taken.add(foldedName(name));
    names.set(id, asListed(name));
  }
  return names;
}

/** Where the import store keeps an attachment's files. */
export interface AttachmentSource {
  kind: "media" | "documents";
  id: string;
}

export function attachmentSourceOf(storageKey: string): AttachmentSource | null {
  const id = storageKey.slice(2);
  if (storageKey.startsWith("m-")) return { kind: "media", id };
  return storageKey.startsWith("d-") ? { kind: "documents", id } : null;
}

/**
 * The file name of each attachment by its storage key. Of two that would have one name, the later takes its whole
 * id. `inCopy` are the names that the copy already uses: none of them is given to another attachment.
 */
export function attachmentFileNames(
  assets: readonly PortableRow[],
  inCopy: ReadonlyMap<string, string> = new Map(),
): Map<string, string> {
  const owners = new Map<string, string>();
  // Earlier versions let two attachments share a file: whose it is, nobody knows.
  for (const [key, name] of inCopy) owners.set(foldedName(name), owners.has(foldedName(name)) ? "" : key);
  const names = new Map<string, string>();
  for (const row of assets.toSorted(byColumns("created_at_ms", "id"))) {
    const key = textOf(row.storage_key);
    const source = attachmentSourceOf(key);
    if (!source) continue;
    const displayName = textOf(row.display_name);
    const usual = attachmentFileName(source.id, displayName);
    const own = ownFileName(source.id, displayName);
    const isFree = (owners.get(foldedName(usual)) ?? key) === key;
    const name = isFree && inCopy.get(key) !== own ? usual : own;
    owners.set(foldedName(name), key);
    names.set(key, name);
  }
  return names;
}
