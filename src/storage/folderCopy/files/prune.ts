// All that a save removes. The folder is a person's own, and its manifest may have been edited or planted:
// only single files go, and only such as are recognisably ours.

import {
  ATTACHMENTS_DIRECTORY,
  CONVERSATIONS_DIRECTORY,
  foldedName,
  type PortableSnapshot,
} from "@/database/portable";
import { inParallel } from "@/lib/inParallel";
import { ASSET_SOURCES } from "@/media/files/assetPaths";
import type { FolderAdapter } from "../adapters/folderAdapter";
import {
  type FolderManifest,
  HIDDEN,
  isDatedName,
  isOwnConversationFile,
  isSoundEntry,
  type ManifestAttachment,
  RECEIPTS,
  STATE,
} from "./layout";
import { legacyEntries, legacyGenerations } from "./legacy";

/** The generation is whole by now, and what fails to go does it no harm. */
const ignoreFailure = () => {};

/** The name of the file for which the browser left this one behind, when it was killed in the middle of a write. */
const swappedName = (name: string) => /^(.+?)(\.\d+)?\.crswap$/.exec(name)?.[1];

async function removeFile(folder: FolderAdapter, path: string): Promise<void> {
  if ((await folder.size(path)) !== null) await folder.remove(path);
}

async function pruneConversations(
  folder: FolderAdapter,
  snapshot: PortableSnapshot,
  old: FolderManifest | null,
  manifest: FolderManifest,
) {
  const pathOf = (name: string) => `${CONVERSATIONS_DIRECTORY}/${name}`;
  const names = await folder.list(CONVERSATIONS_DIRECTORY);
  const present = new Set(names.map(pathOf));
  const written = new Set(manifest.conversationFiles);
  const listed = new Set(old?.conversationFiles);
  // A disk that ignores case may list a file just written under the name that it had before.
  const renamed = new Set([...written].filter((path) => !present.has(path)).map(foldedName));
  const isCurrent = (path: string) => written.has(path) || renamed.has(foldedName(path));
  const swapped = new Set(names.map(swappedName));

  async function isOurs(name: string): Promise<boolean> {
    if (!isDatedName(name)) return false;
    if (isCurrent(pathOf(name)) || listed.has(pathOf(name))) return true;
    const text = await folder.readText(pathOf(name));
    return text ? isOwnConversationFile(text, snapshot) : swapped.has(name);
  }

  const others = names.filter((name) => !isCurrent(pathOf(name)));
  await inParallel(others, (name) =>
    isOurs(swappedName(name) ?? name)
      .then((ours) => (ours ? removeFile(folder, pathOf(name)) : undefined))
      .catch(ignoreFailure),
  );
}

/** Removes the files of the attachments that the notebook no longer has. */
export async function pruneAttachments(
  folder: FolderAdapter,
  old: FolderManifest | null,
  attachments: ManifestAttachment[],
) {
  const filesOf = (entries: ManifestAttachment[]) => entries.flatMap(({ path, receipt }) => [path, receipt]);
  const held = new Set(filesOf(attachments).map(foldedName));
  await inParallel(
    filesOf((old?.attachments ?? []).filter(isSoundEntry)).filter((path) => !held.has(foldedName(path))),
    (path) => removeFile(folder, path).catch(ignoreFailure),
  );
}

async function removeSwapFiles(
  folder: FolderAdapter,
  directory: string,
  ourNames: RegExp,
  held: Set<string>,
) {
  for (const name of await folder.list(directory)) {
    const path = `${directory}/${name}`;
    if (ourNames.test(swappedName(name) ?? "") && !held.has(foldedName(path)))
      await removeFile(folder, path).catch(ignoreFailure);
  }
}

/** Removes what the generation before, or a save that was cut off, has left behind. */
export async function pruneFolder(
  folder: FolderAdapter,
  snapshot: PortableSnapshot,
  old: FolderManifest | null,
  manifest: FolderManifest,
): Promise<void> {
  await pruneAttachments(folder, old, manifest.attachments);
  await pruneConversations(folder, snapshot, old, manifest);
  const held = new Set(manifest.attachments.map((entry) => foldedName(entry.path)));
  await removeSwapFiles(folder, ATTACHMENTS_DIRECTORY, /^[0-9a-f]{8}-/, held);
  for (const directory of [HIDDEN, ...ASSET_SOURCES.map((kind) => `${RECEIPTS}/${kind}`)]) {
    await removeSwapFiles(folder, directory, /\.json$/, held);
  }
}

/** Only once the new state reads back whole. A directory that holds anything else refuses to go. */
export async function removeLegacyLayout(folder: FolderAdapter, manifest: FolderManifest): Promise<void> {
  const generations = await legacyGenerations(folder);
  if (generations.length === 0 || (await folder.readText(STATE))?.length !== manifest.stateLength) return;
  for (const path of await legacyEntries(folder, generations)) await folder.remove(path).catch(ignoreFailure);
}
