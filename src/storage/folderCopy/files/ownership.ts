import { CONVERSATIONS_DIRECTORY, hasOwnFrontMatter } from "@/database/portable";
import { type FolderAdapter, isSafePath } from "../adapters/folderAdapter";
import { fieldsOf, MANIFEST, OWNER, STATE, STATE_PREVIOUS } from "./layout";
import { legacyGenerations } from "./legacy";

/** "unused": nothing of ours is there. "foreign": a copy, or what is left of one, that isn't this notebook's. */
export type FolderOwnership = "unused" | "own" | "foreign";

export async function markdownPaths(folder: FolderAdapter): Promise<string[]> {
  const names = (await folder.list(CONVERSATIONS_DIRECTORY)).filter((name) => name.endsWith(".md"));
  return names.map((name) => `${CONVERSATIONS_DIRECTORY}/${name}`).filter(isSafePath);
}

/** Whether there is a state or a manifest, loadable or not. An empty file is what a cut-off write leaves. */
export async function holdsState(folder: FolderAdapter): Promise<boolean> {
  for (const path of [STATE, STATE_PREVIOUS, MANIFEST]) if (await folder.size(path)) return true;
  return false;
}

export async function holdsCopy(folder: FolderAdapter): Promise<boolean> {
  if ((await holdsState(folder)) || (await legacyGenerations(folder)).length > 0) return true;
  for (const path of await markdownPaths(folder)) {
    if (hasOwnFrontMatter((await folder.readText(path)) ?? "")) return true;
  }
  return false;
}

async function readOwnerMark(folder: FolderAdapter): Promise<string | null> {
  const { id } = fieldsOf(await folder.readText(OWNER));
  return typeof id === "string" && id !== "" ? id : null;
}

export const writeOwnerMark = (folder: FolderAdapter, ownerId: string): Promise<void> =>
  folder.writeText(OWNER, JSON.stringify({ version: 1, id: ownerId }));

export async function readOwnership(folder: FolderAdapter, ownerId: string): Promise<FolderOwnership> {
  const mark = await readOwnerMark(folder);
  if (mark !== null) return mark === ownerId ? "own" : "foreign";
  return (await holdsCopy(folder)) ? "foreign" : "unused";
}

/**
 * The ids of the copy and of the one before, which a cloud may have brought beside a new device's own. None for one that
 * anybody's next save may replace.
 */
export async function copyIds(folder: FolderAdapter): Promise<string[]> {
  async function idIn(path: string): Promise<string[]> {
    const head = (await folder.size(path)) ? await (await folder.copyOut(path)).slice(0, 100).text() : "";
    return /^{"copyId":"([^"]+)"/.exec(head)?.slice(1) ?? [];
  }
  // A cloud's program may hold the one before, which must not keep new words out.
  const ids = [idIn(MANIFEST), idIn(STATE), idIn(STATE_PREVIOUS).catch(() => [])];
  return (await Promise.all(ids)).flat();
}

/** Whether a folder is the root of some notebook's copy, by what it holds. */
export async function isRoot(folder: FolderAdapter): Promise<boolean> {
  return (await readOwnerMark(folder)) !== null || holdsCopy(folder);
}
