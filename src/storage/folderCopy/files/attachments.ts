import type { AttachmentSource } from "@/database/portable";
import { messageOf } from "@/lib/errors";
import { inParallel } from "@/lib/inParallel";
import { isOutOfRoom } from "@/platform/storage/fullDisk";
import type { FolderAdapter } from "../adapters/folderAdapter";
import type { ManifestAttachment } from "./layout";
import type { LocalAttachment } from "./localAttachments";
import { sweepAttachments } from "./prune";

export type ReadLocal = (source: AttachmentSource) => Promise<LocalAttachment | null>;

/** What a save could not write. */
export interface LeftOut {
  /** The id of each attachment and the path of each other file that could not be written, with the reason. */
  skipped: string[];
  /** Whether the folder lacks one of them that could be there: the rest is damaged here, or the state has its words. */
  refused: boolean;
  /** Whether a full disk was among those reasons. */
  lackedRoom: boolean;
}

export interface SaveResult extends LeftOut {
  /** The time of the copy that the folder now holds. */
  createdAtMs: number;
  /** The attachments that the save before had copied. Whether they are still there is seen only after the words. */
  unchecked: ManifestAttachment[];
}

export const nothingLeftOut = (): LeftOut => ({ skipped: [], refused: false, lackedRoom: false });

export type Skip = (what: string, error: unknown, isRefused?: boolean) => void;

export const noteIn =
  (leftOut: LeftOut): Skip =>
  (what, error, isRefused = false) => {
    leftOut.skipped.push(`${what}: ${messageOf(error)}`);
    leftOut.lackedRoom ||= isOutOfRoom(error);
    leftOut.refused ||= isRefused || isOutOfRoom(error);
  };

/** Leaves a file alone that holds this text: a cloud would send it anew. */
export async function writeUnlessThere(folder: FolderAdapter, path: string, text: string): Promise<void> {
  if ((await folder.readText(path)) !== text) await folder.writeText(path, text);
}

/** Copies an attachment's files unless they are there. Answers its entry in the manifest, if the folder holds it. */
export async function copyAttachment(
  folder: FolderAdapter,
  skip: Skip,
  localAttachment: ReadLocal,
  source: Omit<ManifestAttachment, "size">,
  earlier?: ManifestAttachment,
): Promise<ManifestAttachment[]> {
  const { kind, id, path, receipt } = source;
  let held = earlier;
  let local: LocalAttachment | null = null;
  try {
    local = await localAttachment(source);
    if (!local) throw new Error("missing or damaged on this device");
    const { size } = local.payload;
    const entry = { kind, id, size, path, receipt };
    if ((await folder.size(path)) !== size) await folder.copyIn(local.payload, path);
    // A save that was cut off before its manifest has left both files, and its state needs them.
    else if (!held && (await folder.size(receipt)) !== null) held = entry;
    await writeUnlessThere(folder, receipt, local.receipt);
    return [entry];
  } catch (error) {
    // Nothing would name the file, and it may have taken the last room.
    if (local && !held) await folder.remove(path).catch(() => {});
    const size = held && (await folder.size(held.path).catch(() => null));
    // Only its new name lacks room, and the file stays under the one that it has.
    if (held && held.path !== path && size === local?.payload.size) return [held];
    skip(id, error, local !== null && local.payload.size !== size);
    // What an earlier save left in the folder may be the only good copy.
    return held ? [held] : [];
  }
}

/**
 * Brings back what the folder has lost of the attachments that were there before a save. Visits may all be too short for
 * all of them, so each save begins with another one.
 */
export async function mendAttachments(
  folder: FolderAdapter,
  localAttachment: ReadLocal,
  { unchecked, createdAtMs, ...saved }: SaveResult,
): Promise<LeftOut> {
  const leftOut = { ...saved, skipped: [...saved.skipped] };
  await sweepAttachments(folder);
  const first = createdAtMs % unchecked.length;
  await inParallel([...unchecked.slice(first), ...unchecked.slice(0, first)], (entry) =>
    copyAttachment(folder, noteIn(leftOut), localAttachment, entry, entry),
  );
  return leftOut;
}
