import {
  type AttachmentSource,
  type PortableSnapshot,
  parseConversationMarkdown,
  possibleFileNames,
  redactDeleted,
  snapshotFromConversations,
} from "@/database/portable";
import { inParallel } from "@/lib/inParallel";
import { MAX_RECEIPT_BYTES, parseReceipt } from "@/media/import/receipts";
import type { FolderAdapter } from "../adapters/folderAdapter";
import {
  attachmentsOf,
  type FolderManifest,
  isLastState,
  isSoundEntry,
  keyOf,
  payloadPath,
  readManifest,
  receiptPath,
  STATE,
  STATE_PREVIOUS,
} from "./layout";
import { legacyFiles, loadLegacyGeneration } from "./legacy";
import { holdsState, markdownPaths } from "./ownership";
import { holdsMessages, readState } from "./state";

/** An attachment whose receipt is valid and whose payload seems whole. */
export interface LoadedAttachment extends AttachmentSource {
  size: number;
  path: string;
  receiptText: string;
}

export interface FolderLoad {
  snapshot: PortableSnapshot;
  source: "state" | "previous" | "legacy" | "markdown";
  attachments: LoadedAttachment[];
  /** How many of the snapshot's own attachments aren't there. */
  missing: number;
  /** Whether this is all that the folder's last save held. Otherwise a save from it would lose the rest. */
  complete: boolean;
}

/** The first of these places that holds a file. */
async function findPayload(folder: FolderAdapter, paths: string[]): Promise<string | null> {
  for (const path of paths) if ((await folder.size(path)) !== null) return path;
  return null;
}

/** Where an attachment's files lie. Without a path, or after a save that was cut off, the name in the receipt gives it. */
type Locate = (source: AttachmentSource) => { receipt: string; path?: string };

async function findAttachment(folder: FolderAdapter, source: AttachmentSource, locate: Locate) {
  const place = locate(source);
  if (((await folder.size(place.receipt)) ?? 0) > MAX_RECEIPT_BYTES) return [];
  const receiptText = (await folder.readText(place.receipt)) ?? "";
  const receipt = parseReceipt(source.kind, source.id, receiptText);
  if (!receipt) return [];
  const named = possibleFileNames(source.id, receipt.displayName).map(payloadPath);
  const path = await findPayload(folder, place.path ? [place.path, ...named] : named);
  if (path === null) return [];
  // One damaged photo must not keep all the words from coming back.
  const isWhole = (await folder.size(path)) === receipt.size && !(await folder.isDamaged?.(path));
  return isWhole ? [{ ...source, size: receipt.size, path, receiptText }] : [];
}

function locateBy(manifest: FolderManifest | null): Locate {
  if (manifest && !manifest.attachments.every(isSoundEntry)) throw new Error("unsafe path");
  const entries = new Map(manifest?.attachments.map((entry) => [keyOf(entry), entry]));
  return (source) => entries.get(keyOf(source)) ?? { receipt: receiptPath(source) };
}

async function snapshotFromMarkdown(folder: FolderAdapter, localUserId: string, now: number) {
  const files = await inParallel(await markdownPaths(folder), async (path) =>
    parseConversationMarkdown((await folder.readText(path)) ?? "", now),
  );
  const conversations = files.filter((file) => file !== null);
  return conversations.length > 0 ? snapshotFromConversations(conversations, localUserId, now) : null;
}

/**
 * The best that a folder holds, or null; it only reads. Fails for the copy of a newer version of the app, and
 * for a manifest that points anywhere else. `localUserId` and `now` serve a notebook rebuilt from its text.
 */
export async function loadFolder(
  folder: FolderAdapter,
  { localUserId, now }: { localUserId: string; now: number },
): Promise<FolderLoad | null> {
  const manifest = await readManifest(folder);
  const byManifest = locateBy(manifest);

  async function take(
    found: PortableSnapshot,
    source: FolderLoad["source"],
    isLast: boolean,
    locate: Locate,
  ) {
    const snapshot = redactDeleted(found);
    const wanted = attachmentsOf(snapshot);
    const attachments = (await inParallel(wanted, (each) => findAttachment(folder, each, locate))).flat();
    const missing = wanted.length - attachments.length;
    return { snapshot, source, attachments, missing, complete: isLast && missing === 0 };
  }

  /** The best first. */
  async function* copies(): AsyncGenerator<Parameters<typeof take>> {
    const state = await readState(folder, STATE);
    const isLast = state !== null && isLastState(state.text, state.snapshot, manifest);
    if (isLast) yield [state.snapshot, "state", true, byManifest];
    const previous = await readState(folder, STATE_PREVIOUS);
    // A cloud may have brought the manifest of the last save without its state. Then that of the save before is still there.
    const before = [isLast ? null : state, previous].filter((each) => each !== null);
    for (const { snapshot } of before.sort((a, b) => b.snapshot.createdAtMs - a.snapshot.createdAtMs))
      yield [snapshot, "previous", false, byManifest];
    const legacy = await loadLegacyGeneration(folder);
    if (legacy)
      yield [legacy.snapshot, "legacy", legacy.isNewest && !(await holdsState(folder)), legacyFiles];
    const text = await snapshotFromMarkdown(folder, localUserId, now);
    if (text) yield [text, "markdown", false, byManifest];
  }

  let blank: Parameters<typeof take> | null = null;
  for await (const copy of copies()) {
    if (holdsMessages(copy[0])) return take(...copy);
    // A new device may have saved its blank notebook there before a cloud had brought the rest.
    blank ??= copy;
  }
  return blank && take(...blank);
}
