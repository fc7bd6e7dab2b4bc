import { diagnostics } from "@/diagnostics/diagnostics";
import { plainEqual } from "@/lib/plainEqual";
import { createStore, type Store } from "@/lib/store";
import {
  directoryPermission,
  keptDirectories,
  pickDirectory,
  requestDirectoryPermission,
} from "@/platform/storage/directoryHandles";
import { mayUseIndexedStores } from "@/platform/storage/roomLeft";
import type { DatabaseClient } from "@/repositories/client";
import { writeStorageMode } from "@/shell/firstLaunch/preferences";
import { createDeviceFolderAdapter } from "./adapters/deviceFolder";
import { MANIFEST } from "./files/layout";
import { folderState, hasSameWords } from "./folderState";

/** A browser gives a folder no address. Its handle is kept, and the bookmark is the key to that. */
const folderAccessModule = {
  async createBookmark(root: FileSystemDirectoryHandle): Promise<string> {
    const bookmark = `folder-copy-${crypto.randomUUID()}`;
    await keptDirectories.put(bookmark, root);
    return bookmark;
  },
  resolveBookmark: keptDirectories.get,
  // A handle that stays behind is never looked at again.
  releaseAccess: (bookmark: string) => keptDirectories.remove(bookmark).catch(() => {}),
};

/** The permission lasts only while a page holds the handle. */
let resolved: { bookmark: string; root: FileSystemDirectoryHandle } | null = null;
const reachable = createStore(true);

/** False once the connected folder has failed to open, until it opens again or is forgotten. */
export const folderReachable: Store<boolean> = reachable;

async function keptRoot(): Promise<FileSystemDirectoryHandle | null> {
  const bookmark = folderState.bookmark();
  if (bookmark === null) return null;
  if (resolved?.bookmark === bookmark) return resolved.root;
  const root = await folderAccessModule.resolveBookmark(bookmark).catch((error: unknown) => {
    diagnostics.report("local_folder_save_failed", error);
    return null;
  });
  resolved = root && { bookmark, root };
  return root;
}

async function opens(root: FileSystemDirectoryHandle): Promise<boolean> {
  try {
    if ((await directoryPermission(root, "readwrite")) !== "granted") return false;
    await root.keys().next();
    return true;
  } catch {
    // Moved, deleted, or on a disk that is gone.
    return false;
  }
}

/** The connected folder, if it can be written without asking anybody. */
export async function openFolder(): Promise<FileSystemDirectoryHandle | null> {
  const root = await keptRoot();
  const isOpen = root !== null && (await opens(root));
  reachable.set(isOpen || folderState.uri() === null);
  return isOpen ? root : null;
}

/** A cloud that fills the folder of a new device may bring a newer copy than the browser's backup knows of. */
const FILLING_MS = 3_600_000;

/** Whether a look so long ago already missed the last save. */
function isGoneForGood(): boolean {
  const now = Date.now();
  const goneMs = folderState.copyGoneMs();
  // A clock that was set back may have left it in the future.
  if (goneMs === null || goneMs > now) folderState.setCopyGone(now);
  return goneMs !== null && now - goneMs >= FILLING_MS;
}

/** The time of the copy in a folder; 0 if there is none, or no whole one yet. */
async function copyTimeIn(root: FileSystemDirectoryHandle): Promise<number> {
  const folder = createDeviceFolderAdapter(root);
  const head = (await folder.size(MANIFEST)) && (await (await folder.copyOut(MANIFEST)).slice(0, 200).text());
  return Number(/"createdAtMs":(\d+)/.exec(head || "")?.[1] ?? 0);
}

/**
 * Whether to save now. What somebody has sent or changed in this visit is always due. What the last one has left
 * unsaved, or has expired since, waits if the folder lacks the last save: all of it may come from a browser's backup.
 * With `hasProblem`, a save may be due without any change: the folder is away, has lost the last save or holds a newer
 * one, or the last save still lacks something. Asks nobody for the permission.
 */
export async function isSaveDue(
  portable: Pick<DatabaseClient["portable"], "changeCounts" | "countsAtOpening">,
  hasProblem?: () => boolean,
): Promise<boolean> {
  const counts = await portable.changeCounts();
  const saved = folderState.savedChanges();
  const isAllSaved = plainEqual(counts, saved);
  if (isAllSaved && !hasProblem) return false;
  const lacksWords = !hasSameWords(counts, saved);
  // Drafts alone tell nothing: whoever only reads a reply takes the composer's words along, and a start replays some.
  const { content } = await portable.countsAtOpening();
  if (![content, saved?.content].includes(counts.content)) return true;

  const lacksSomething = () => !isAllSaved || hasProblem?.() === true;
  // A start on a full disk must not open the store of the handles.
  if (!(await mayUseIndexedStores())) return lacksSomething();
  const root = await keptRoot();
  if (!root || (await directoryPermission(root, "readwrite")) !== "granted") return lacksSomething();
  if (!(await openFolder())) return true;
  try {
    const foundMs = await copyTimeIn(root);
    // A lost notebook, whose counts have begun anew, is offered any copy at once.
    const isLost = saved !== null && counts.content < saved.content;
    const lastMs = isLost ? 1 : (folderState.lastSavedMs() ?? 0);
    if (foundMs >= lastMs) {
      folderState.setCopyGone(null);
      return foundMs > lastMs || lacksSomething();
    }
    // No save may follow that would note that the folder is there again.
    if (folderState.lastError() === "unreachable") folderState.setLastError(null);
    // Somebody may have brought back an older one to restore it, and what another notebook has lost there is for that one
    // to write again.
    const isMissing = foundMs === 0 && folderState.lastError() !== "foreign";
    return (isMissing || lacksWords) && isGoneForGood();
  } catch {
    // A cloud's program holds it, or it has just gone: the next look tells.
    return lacksSomething();
  }
}

/** Asks for the permission that a restart of the browser has taken away. Call it inside the press. */
export async function reopenFolder(): Promise<FileSystemDirectoryHandle | null> {
  const root = await keptRoot();
  if (root) await requestDirectoryPermission(root, "readwrite");
  return openFolder();
}

/** Null when the person cancels. Call it inside the press. */
export function pickFolder(): Promise<FileSystemDirectoryHandle | null> {
  return pickDirectory({ id: "folder-copy", mode: "readwrite", startIn: "documents" });
}

/** The time of the last save stays, and the mark that a folder was once chosen. */
export function forgetFolder(): void {
  const bookmark = folderState.bookmark();
  if (bookmark !== null) void folderAccessModule.releaseAccess(bookmark);
  resolved = null;
  writeStorageMode("undecided");
  folderState.setUri(null);
  folderState.setBookmark(null);
  folderState.setSavedChanges(null);
  folderState.setLastError(null);
  reachable.set(true);
}

/** Makes this the folder to save to. `savedAtMs` is the time of the copy in it, as far as that is known. */
export async function connectFolder(
  root: FileSystemDirectoryHandle,
  savedAtMs: number | null,
): Promise<void> {
  const bookmark = await folderAccessModule.createBookmark(root);
  forgetFolder();
  resolved = { bookmark, root };
  writeStorageMode("local");
  folderState.setLastSaved(savedAtMs);
  folderState.setBookmark(bookmark);
  folderState.setUri(`folder:${encodeURIComponent(root.name)}`);
  folderState.setFolderCreated();
}
