import { together } from "@/lib/listen";
import { plainEqual } from "@/lib/plainEqual";
import type { Store } from "@/lib/store";
import { erasableTab } from "@/platform/erasableTab";
import { readStorageMode } from "@/shell/firstLaunch/preferences";
import { folderReachable } from "./folderAccess";
import { folderState } from "./folderState";

const readView = () => ({
  mode: readStorageMode(),
  hasFolder: folderState.uri() !== null,
  reachable: folderReachable.getSnapshot(),
  lastSavedMs: folderState.lastSavedMs(),
  lastZipMs: folderState.lastZipMs(),
  lastError: folderState.lastError(),
  lastErrorDetail: folderState.lastErrorDetail(),
  lackedRoom: folderState.lackedRoom(),
  /** A folder has been chosen at some time. */
  folderExists: folderState.folderCreated(),
  erasableTab: erasableTab.getSnapshot(),
});

export type StorageView = ReturnType<typeof readView>;

let last: StorageView | undefined;

/** The state of the folder copy as screens show it; it follows the saves in the background too. */
export const storageView: Store<StorageView> = {
  subscribe: (listener) =>
    together(...[folderState, folderReachable, erasableTab].map(({ subscribe }) => subscribe(listener))),
  getSnapshot() {
    const view = readView();
    if (!last || !plainEqual(view, last)) last = view;
    return last;
  },
};

/** Whether the connected folder holds a copy that can go back into this notebook, once its Recycle Bin is empty. */
export const offersCopy = ({ hasFolder, lastError }: StorageView): boolean =>
  hasFolder && lastError === "restorable";

/** Whether a folder is connected and its last save has succeeded. */
export function holdsCopy({ mode, hasFolder, reachable, lastSavedMs, lastError }: StorageView): boolean {
  const saved = lastSavedMs !== null && [null, "partial", "refused"].includes(lastError);
  return mode === "local" && hasFolder && reachable && saved;
}
