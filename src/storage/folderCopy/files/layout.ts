import {
  ATTACHMENTS_DIRECTORY,
  type AttachmentSource,
  CONVERSATIONS_DIRECTORY,
  hasOwnFrontMatter,
  numberOf,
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
  /** The files of earlier generations that are still to be removed. */
  outdated?: string[] | undefined;
}

export const keyOf = ({ kind, id }: AttachmentSource): string => `${kind}/${id}`;
export const receiptPath = (source: AttachmentSource): string => `${RECEIPTS}/${keyOf(source)}.json`;
export const payloadPath = (fileName: string): string => `${ATTACHMENTS_DIRECTORY}/${fileName}`;

const CONVERSATION_PATH = new RegExp(`^${CONVERSATIONS_DIRECTORY}/\\d{4}-\\d{2}-\\d{2} [^/]+\\.md$`);
const ATTACHMENT_PATH = new RegExp(
  `^(${ATTACHMENTS_DIRECTORY}/[0-9a-f]{8}-[^/]+|${RECEIPTS}/[a-z]+/[0-9a-f-]{36}\\.json)$`,
);

/** Whether a path has the form of our conversation files. A person's own notes may have it too. */
export const isConversationPath = (path: string): boolean => CONVERSATION_PATH.test(path) && isSafePath(path);

/** Whether a path has the form of an attachment's two files. */
export const isAttachmentPath = (path: string): boolean => ATTACHMENT_PATH.test(path) && isSafePath(path);

/**
 * Tells the text of a file that we wrote for a conversation of this notebook, which still has all of it. A cloud may
 * bring another notebook's, or late what was last written on a lost device.
 */
export function ownFileTest({ tables }: PortableSnapshot): (text: string) => boolean {
  const conversations = new Set(tables.conversations.map((row) => row.id));
  const messages = new Map(tables.messages.map((row) => [row.id, numberOf(row.updated_at_ms)]));
  return (text) => {
    const file = hasOwnFrontMatter(text) ? parseConversationMarkdown(text, 0) : null;
    if (!file || !conversations.has(file.id)) return false;
    return file.messages.every(({ id, updatedAtMs }) => (messages.get(id) ?? -1) >= updatedAtMs);
  };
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
