import {
  attachmentFileNames,
  CONVERSATIONS_DIRECTORY,
  listedForm,
  type PortableSnapshot,
  redactDeleted,
  renderConversationFiles,
  snapshotCounts,
} from "@/database/portable";
import { inParallel } from "@/lib/inParallel";
import { storageKeyOf } from "@/media/files/assetPaths";
import { isOutOfRoom } from "@/platform/storage/fullDisk";
import type { FolderAdapter } from "../adapters/folderAdapter";
import {
  copyAttachment,
  noteIn,
  nothingLeftOut,
  type ReadLocal,
  type SaveResult,
  type Skip,
  writeUnlessThere,
} from "./attachments";
import {
  attachmentsOf,
  type FolderManifest,
  isConversationPath,
  isLastState,
  isSoundEntry,
  keyOf,
  MANIFEST,
  type ManifestAttachment,
  OWNER,
  ownFileTest,
  payloadPath,
  readManifest,
  receiptPath,
  STATE,
  STATE_PREVIOUS,
} from "./layout";
import { loadFolder } from "./load";
import { holdsCopy, readOwnership, writeOwnerMark } from "./ownership";
import { filesOf, outdatedFiles, pruneAttachments, pruneFolder, removeLegacyLayout } from "./prune";
import { holdsMessages, readState } from "./state";

const fileNameOf = (path: string) => path.slice(payloadPath("").length);

export interface SaveInput {
  snapshot: PortableSnapshot;
  ownerId: string;
  /** What `claimCopy` answered. Any next save may replace a copy without one. */
  copyId?: string | undefined;
  /** Until the first save after a restore from this folder: the time of the copy that came back. */
  restoredMs?: number | null;
  localAttachment: ReadLocal;
}

/**
 * Answers whether the last state is whole, so that "previous" isn't needed until the next one stands. One that is older
 * than the manifest came from outside: "previous" then holds a better one. So it does beside a blank copy that was made
 * before a cloud had brought the real one.
 */
async function keepStateAsPrevious(
  folder: FolderAdapter,
  skip: Skip,
  old: FolderManifest | null,
): Promise<boolean> {
  const state = await readState(folder, STATE);
  if (!state || !isLastState(state.text, state.snapshot, old)) return false;
  const previous = holdsMessages(state.snapshot) ? null : await readState(folder, STATE_PREVIOUS);
  if (previous && holdsMessages(previous.snapshot)) return false;
  await folder
    .writeText(STATE_PREVIOUS, state.text)
    .catch((error: unknown) => {
      if (!isOutOfRoom(error)) throw error;
      return folder.remove(STATE_PREVIOUS);
    })
    // A cloud's program may hold it for a while, and the last state is replaced whole.
    .catch((error: unknown) => skip(STATE_PREVIOUS, error));
  return true;
}

/** The entries in "Conversations" that aren't this notebook's, and whose names one of our files might want. */
async function namesOfOthers(
  folder: FolderAdapter,
  listed: string[],
  isOwnText: (text: string) => boolean,
  old: FolderManifest | null,
): Promise<string[]> {
  const pathOf = (name: string) => `${CONVERSATIONS_DIRECTORY}/${name}`;
  const asListed = listedForm(listed.map(pathOf));
  const own = new Set(old?.conversationFiles.map((path) => asListed(String(path))));
  const unknown = listed.filter((name) => isConversationPath(pathOf(name)) && !own.has(pathOf(name)));
  const others = await inParallel(unknown, async (name) => {
    const text = await folder.readText(pathOf(name));
    return text === "" || isOwnText(text ?? "") ? [] : [name];
  });
  return others.flat();
}

/** Never for a new zip, in which nothing that was written is found. */
const isFirstSave = async (folder: FolderAdapter): Promise<boolean> =>
  (await folder.size(OWNER)) !== null && !(await holdsCopy(folder));

/** What a first save names its files in before it adds them. Any state is newer. */
const firstManifest = (snapshot: PortableSnapshot): FolderManifest => ({
  version: 2,
  createdAtMs: 0,
  stateLength: 0,
  counts: snapshotCounts(snapshot),
  conversationFiles: [],
  attachments: [],
});

/**
 * Names in the old manifest what this save is to add. If it is cut off, and some of that is erased before the next save,
 * that one still removes it.
 */
async function noteAddedFiles(
  folder: FolderAdapter,
  old: FolderManifest | null,
  planned: readonly string[],
): Promise<void> {
  if (!old) return;
  const listed = new Set([old.conversationFiles, filesOf(old.attachments.filter(isSoundEntry))].flat());
  const added = planned.filter((path) => !listed.has(path));
  const outdated = [...new Set([old.outdated ?? [], added].flat())];
  if (added.length > 0)
    await folder.writeText(MANIFEST, JSON.stringify({ ...old, outdated })).catch(() => {});
}

/**
 * Writes one generation. Wherever it is cut off, the folder loads as the generation before or as this one: until the
 * manifest is written, it removes only what leaves too little room for the words. Into another notebook's copy it writes
 * nothing, and answers null.
 * Nor does a notebook without a message replace a copy that has some: whoever emptied it may want that copy back.
 */
export async function publishFolder(folder: FolderAdapter, input: SaveInput): Promise<SaveResult | null> {
  const snapshot = redactDeleted(input.snapshot);
  const load = () => loadFolder(folder, { localUserId: snapshot.localUserId, now: snapshot.createdAtMs });
  const ownership = await readOwnership(folder, input.ownerId);
  // A restore can't take over a folder that is full or read-only at the time.
  async function isRestored() {
    const found = input.restoredMs ? await load() : null;
    // An incomplete one is what a cloud shows while it brings another device's next save.
    return found?.complete && found.snapshot.createdAtMs === input.restoredMs;
  }
  if (ownership === "foreign" && !(await isRestored())) return null;
  if (ownership !== "own") await writeOwnerMark(folder, input.ownerId);

  const kept = holdsMessages(snapshot) ? null : await load();
  if (kept && holdsMessages(kept.snapshot)) {
    const { createdAtMs } = kept.snapshot;
    return { createdAtMs, unchecked: [], ...nothingLeftOut() };
  }

  const old = (await isFirstSave(folder)) ? firstManifest(snapshot) : await readManifest(folder);
  // What a lost device had begun to add may be nowhere else.
  if (old && input.restoredMs && old.createdAtMs <= input.restoredMs) delete old.outdated;
  const leftOut = nothingLeftOut();
  const skip = noteIn(leftOut);
  const oldEntries = new Map(old?.attachments.filter(isSoundEntry).map((entry) => [keyOf(entry), entry]));
  const oldNames = [...oldEntries.values()].map(
    ({ kind, id, path }) => [storageKeyOf(kind, id), fileNameOf(path)] as const,
  );
  const names = attachmentFileNames(snapshot.tables.assets, new Map(oldNames));
  const isOwnText = ownFileTest(snapshot);
  const listed = await folder.list(CONVERSATIONS_DIRECTORY);
  const others = await namesOfOthers(folder, listed, isOwnText, old);
  let files = renderConversationFiles(snapshot, names, listed, others);
  const conversationFiles = files.map((file) => file.path).sort();
  const wanted = attachmentsOf(snapshot).map((source) => ({
    ...source,
    path: payloadPath(names.get(storageKeyOf(source.kind, source.id)) as string),
    receipt: receiptPath(source),
  }));
  const planned = [...conversationFiles, ...filesOf(wanted)];
  await noteAddedFiles(folder, old, planned);
  const unchecked: ManifestAttachment[] = [];
  const held = await inParallel(wanted, async (source) => {
    const earlier = oldEntries.get(keyOf(source));
    if (earlier?.path !== source.path)
      return copyAttachment(folder, skip, input.localAttachment, source, earlier);
    // The words don't wait for thousands of files that were there at the last save.
    unchecked.push(earlier);
    return [earlier];
  });
  const attachments = held.flat();
  // One that stayed under its earlier name is linked by that.
  const placed = attachments.map(({ kind, id, path }) => [storageKeyOf(kind, id), fileNameOf(path)] as const);
  if (placed.some(([key, name]) => names.get(key) !== name))
    files = renderConversationFiles(snapshot, new Map([...names, ...placed]), listed, others);

  const { copyId } = input;
  const state = JSON.stringify({ copyId, ...snapshot });
  let mayDropPrevious = await keepStateAsPrevious(folder, skip, old);

  /** None that is planned: of an attachment that is damaged here, the folder may have the only good copy. */
  const outdated = () => outdatedFiles(old, new Set([...planned, ...filesOf(attachments)]));
  let hasPruned = false;
  /** On a full disk all else gives way to the words, and first the attachments that are new there. */
  async function makeRoom(error: unknown): Promise<void> {
    if (!isOutOfRoom(error)) throw error;
    const place = attachments.findLastIndex((entry) => !oldEntries.has(keyOf(entry)));
    const [entry] = place < 0 ? [] : attachments.splice(place, 1);
    if (entry) {
      skip(entry.id, error);
      for (const path of [entry.path, entry.receipt]) await folder.remove(path);
    } else if (mayDropPrevious) {
      mayDropPrevious = false;
      await folder.remove(STATE_PREVIOUS).catch(() => {});
    } else if (!hasPruned) {
      hasPruned = true;
      await pruneAttachments(folder, outdated(), attachments);
    } else throw error;
  }
  const writeFirst = (path: string, text: () => string): Promise<void> =>
    folder.writeText(path, text()).catch((error) => makeRoom(error).then(() => writeFirst(path, text)));

  await writeFirst(STATE, () => state);
  // The state has all its words, so one that is read-only or open elsewhere must not keep the save from its end.
  await inParallel(files, ({ path, content }) =>
    writeUnlessThere(folder, path, content).catch((error: unknown) => skip(path, error)),
  );
  const manifest: FolderManifest = {
    copyId,
    version: 2,
    createdAtMs: snapshot.createdAtMs,
    stateLength: state.length,
    counts: snapshotCounts(snapshot),
    conversationFiles,
    attachments,
  };
  const leaving = outdated();
  const naming = (paths: string[]) =>
    JSON.stringify({ ...manifest, outdated: paths.length > 0 ? paths : undefined });
  await writeFirst(MANIFEST, () => naming(leaving));

  const left = await pruneFolder(folder, isOwnText, leaving, manifest);
  // A cloud may yet bring what a lost device wrote under one of these names, and the next save must not remove that.
  if (left.length < leaving.length) await folder.writeText(MANIFEST, naming(left)).catch(() => {});
  if (leftOut.skipped.length === 0) await removeLegacyLayout(folder, manifest);
  return { createdAtMs: manifest.createdAtMs, unchecked, ...leftOut };
}
