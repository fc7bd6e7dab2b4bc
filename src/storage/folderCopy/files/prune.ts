// All that a save removes. The folder is a person's own, and its manifest may have been edited or planted:
// only single files go, and only such as are recognisably ours.

import {
  ATTACHMENTS_DIRECTORY,
  CONVERSATIONS_DIRECTORY,
  foldedName,
  hasOwnFrontMatter,
  listedForm,
} from "@/database/portable";
import { inParallel } from "@/lib/inParallel";
import { ASSET_SOURCES } from "@/media/files/assetPaths";
import type { FolderAdapter } from "../adapters/folderAdapter";
import {
  type FolderManifest,
  HIDDEN,
  isAttachmentPath,
  isConversationPath,
  isSoundEntry,
  type ManifestAttachment,
  RECEIPTS,
  readManifest,
  STATE,
} from "./layout";
import { legacyEntries, legacyGenerations } from "./legacy";

/** The name of the file for which the browser left this one behind, when it was killed in the middle of a write. */
const swappedName = (name: string) => /^(.+?)(\.\d+)?\.crswap$/.exec(name)?.[1];

/** Answers those that are left. What fails to go does the copy no harm. */
async function removeFiles(
  folder: FolderAdapter,
  paths: string[],
  isOurs = async (_path: string) => true,
): Promise<string[]> {
  const left = await inParallel(paths, async (path) => {
    try {
      if ((await isOurs(path)) && (await folder.size(path)) !== null) await folder.remove(path);
      return [];
    } catch {
      return [path];
    }
  });
  return left.flat();
}

export const filesOf = (attachments: Pick<ManifestAttachment, "path" | "receipt">[]): string[] =>
  attachments.flatMap(({ path, receipt }) => [path, receipt]);

/** The files of the generation before, and those that were still to be removed then, except the ones that are held now. */
export function outdatedFiles(old: FolderManifest | null, held: ReadonlySet<string>): string[] {
  const attachments = old?.attachments.filter(isSoundEntry) ?? [];
  const named: unknown[] = [old?.conversationFiles, filesOf(attachments), old?.outdated].flat();
  const isOutdated = (path: unknown): path is string =>
    typeof path === "string" && !held.has(path) && (isConversationPath(path) || isAttachmentPath(path));
  return [...new Set(named.filter(isOutdated))];
}

async function pruneConversations(
  folder: FolderAdapter,
  isOwnText: (text: string) => boolean,
  outdated: string[],
  manifest: FolderManifest,
): Promise<string[]> {
  const names = await folder.list(CONVERSATIONS_DIRECTORY);
  const listed = names.map((name) => `${CONVERSATIONS_DIRECTORY}/${name}`);
  const asListed = listedForm(listed);
  const current = new Set(manifest.conversationFiles.map(asListed));
  const named = new Set(outdated.map(asListed));
  const swapped = new Set(listed.map(swappedName));

  async function isOurs(file: string): Promise<boolean> {
    const path = swappedName(file) ?? file;
    if (!isConversationPath(path)) return false;
    if (current.has(path)) return true;
    const text = await folder.readText(path);
    if (named.has(path)) return !text || hasOwnFrontMatter(text);
    return text ? isOwnText(text) : swapped.has(path);
  }

  const others = listed.filter((path) => !current.has(path));
  const left = new Set(await removeFiles(folder, others, isOurs));
  return outdated.filter((path) => left.has(asListed(path)));
}

/** Removes the files of the attachments that the notebook no longer has. */
export function pruneAttachments(
  folder: FolderAdapter,
  outdated: string[],
  attachments: ManifestAttachment[],
): Promise<string[]> {
  const held = new Set(filesOf(attachments).map(foldedName));
  return removeFiles(
    folder,
    outdated.filter((path) => isAttachmentPath(path) && !held.has(foldedName(path))),
  );
}

async function removeSwapFiles(
  folder: FolderAdapter,
  directory: string,
  ourNames: RegExp,
  held: ReadonlySet<string> = new Set(),
) {
  const paths = (await folder.list(directory))
    .filter((name) => ourNames.test(swappedName(name) ?? ""))
    .map((name) => `${directory}/${name}`);
  await removeFiles(
    folder,
    paths.filter((path) => !held.has(foldedName(path))),
  );
}

/**
 * Removes what the generations before, or a save that was cut off, have left behind. Answers which of the outdated
 * files are still there.
 */
export async function pruneFolder(
  folder: FolderAdapter,
  isOwnText: (text: string) => boolean,
  outdated: string[],
  manifest: FolderManifest,
): Promise<string[]> {
  const attachments = await pruneAttachments(folder, outdated, manifest.attachments);
  const conversations = await pruneConversations(
    folder,
    isOwnText,
    outdated.filter(isConversationPath),
    manifest,
  );
  await removeSwapFiles(folder, HIDDEN, /\.json$/);
  return [...conversations, ...attachments];
}

/** Removes what is left of the attachments in whose middle a save was cut off. It lists them all, which takes long. */
export async function sweepAttachments(folder: FolderAdapter): Promise<void> {
  const manifest = await readManifest(folder);
  // A person's own file may have such a name.
  const held = new Set(manifest?.attachments.filter(isSoundEntry).map((entry) => foldedName(entry.path)));
  await removeSwapFiles(folder, ATTACHMENTS_DIRECTORY, /^[0-9a-f]{8}-/, held);
  for (const kind of ASSET_SOURCES) await removeSwapFiles(folder, `${RECEIPTS}/${kind}`, /\.json$/);
}

/** Only once the new state reads back whole. A directory that holds anything else refuses to go, which does no harm. */
export async function removeLegacyLayout(folder: FolderAdapter, manifest: FolderManifest): Promise<void> {
  const generations = await legacyGenerations(folder);
  if (generations.length === 0 || (await folder.readText(STATE))?.length !== manifest.stateLength) return;
  for (const path of await legacyEntries(folder, generations)) await folder.remove(path).catch(() => {});
}
