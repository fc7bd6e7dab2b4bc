import {
  ATTACHMENTS_DIRECTORY,
  type AttachmentSource,
  hasOwnFrontMatter,
  type PortableSnapshot,
  type PortableTable,
  parseConversationMarkdown,
  textOf,
} from "@/database/portable";
import { ASSET_SOURCES, isAssetId, parseStorageKey } from "@/media/files/assetPaths";
import { type FolderAdapter, isSafePath } from "../adapters/folderAdapter";

export const HIDDEN = ".orvelline";
export const STATE = `${HIDDEN}/state.json`;
export const STATE_PREVIOUS = `${HIDDEN}/state.previous.json`;
export const MANIFEST = `${HIDDEN}/manifest.json`;
export const OWNER = `${HIDDEN}/owner.json`;
export const RECEIPTS = `${HIDDEN}/attachments`;

export interface ManifestAttachment extends AttachmentSource {
  size: number;
  path: string;
  receipt: string;
}

/** Written last: with it a generation becomes the current one. */
export interface FolderManifest {
  /** First, as in the state, so that it can be read without the rest. */
  copyId?: string | undefined;
  version: 2;
  createdAtMs: number;
  /** In UTF-16 units. */
  stateLength: number;
  counts: Record<PortableTable, number>;
  conversationFiles: string[];
  attachments: ManifestAttachment[];
}

export const keyOf = ({ kind, id }: AttachmentSource): string => `${kind}/${id}`;
export const receiptPath = (source: AttachmentSource): string => `${RECEIPTS}/${keyOf(source)}.json`;
export const payloadPath = (fileName: string): string => `${ATTACHMENTS_DIRECTORY}/${fileName}`;

/** Whether a name in "Conversations" has the form of ours. A person's own notes may have it too. */
export const isDatedName = (name: string): boolean =>
  /^\d{4}-\d{2}-\d{2} .+\.md$/.test(name) && isSafePath(name);

/** Whether this is the text of a file that we wrote for a conversation of this notebook. A cloud may bring another's. */
export function isOwnConversationFile(text: string, { tables }: PortableSnapshot): boolean {
  const id = hasOwnFrontMatter(text) ? parseConversationMarkdown(text, 0)?.id : undefined;
  return tables.conversations.some((row) => row.id === id);
}

/** The attachments whose files belong to a copy of this redacted snapshot. */
export function attachmentsOf({ tables }: PortableSnapshot): AttachmentSource[] {
  return tables.assets.flatMap((row) => {
    const place = parseStorageKey(textOf(row.storage_key));
    return place ? [{ kind: place.source, id: place.id }] : [];
  });
}

/** The fields of a JSON record; none for any other text. */
export function fieldsOf(text: string | null): Record<string, unknown> {
  try {
    return Object(JSON.parse(text ?? ""));
  } catch {
    return {};
  }
}

/** Null for one that is missing, empty or of another form. The entries of its lists are not yet checked. */
export async function readManifest(folder: FolderAdapter): Promise<FolderManifest | null> {
  const fields = fieldsOf(await folder.readText(MANIFEST));
  const accepted =
    fields.version === 2 && Array.isArray(fields.conversationFiles) && Array.isArray(fields.attachments);
  return accepted ? (fields as unknown as FolderManifest) : null;
}

export function isAttachmentSource(entry: unknown): entry is AttachmentSource {
  const { kind, id } = Object(entry);
  return ASSET_SOURCES.includes(kind) && typeof id === "string" && isAssetId(id);
}

/** Whether a manifest's entry names the two files of its own attachment and nothing else. */
export function isSoundEntry(entry: ManifestAttachment): boolean {
  if (!isAttachmentSource(entry) || typeof entry.path !== "string") return false;
  const { id, path, receipt } = entry;
  return (
    path.startsWith(`${ATTACHMENTS_DIRECTORY}/${id.slice(0, 8)}-`) &&
    path.split("/").length === 2 &&
    isSafePath(path) &&
    receipt === receiptPath(entry)
  );
}

/**
 * Whether this is the state of the last save: the one that the manifest was written for, or a newer one, whose save
 * was cut off before its manifest. Its attachments were copied before it. Without a manifest, any is.
 */
export function isLastState(
  text: string,
  { createdAtMs }: PortableSnapshot,
  manifest: FolderManifest | null,
) {
  return (
    !manifest ||
    createdAtMs > manifest.createdAtMs ||
    (createdAtMs === manifest.createdAtMs && text.length === manifest.stateLength)
  );
}
