import { followedStore } from "@/lib/listen";
import { createStore, type Store } from "@/lib/store";
import {
  directoryPermission,
  keptDirectories,
  pickDirectory,
  requestDirectoryPermission,
} from "../storage/directoryHandles";
import { Storage } from "../storage/keyValue";
import { type PermissionAnswer, permissionAnswer } from "./permission";

const HANDLE_KEY = "photos";
/** The handle is read asynchronously, and a tap must know at once whether there is one. */
const NAME_KEY = "orvelline.preferences.photoFolder";

const connections = createStore(0);

function readName(): string | null {
  try {
    return Storage.getItemSync(NAME_KEY);
  } catch {
    return null;
  }
}

function writeName(name: string | null): void {
  if (name === null) Storage.removeItemSync(NAME_KEY);
  else Storage.setItemSync(NAME_KEY, name);
  connections.set(connections.getSnapshot() + 1);
}

/** The name of the folder that serves as the photo library; null until a person has connected one. */
export const photoFolderName: Store<string | null> = followedStore(readName, connections.subscribe);

export const keptPhotoFolder = () => keptDirectories.get(HANDLE_KEY);

/** One folder is never the whole library, so an access is always limited. */
const answerOf = (state: PermissionState): PermissionAnswer => ({
  ...permissionAnswer(state),
  limited: state === "granted",
});

/** "undetermined" without a folder, and for a kept one that the browser wants to ask about again. */
export async function photoFolderPermission(): Promise<PermissionAnswer> {
  const folder = await keptPhotoFolder();
  return answerOf(folder ? await directoryPermission(folder, "read") : "prompt");
}

/** Lets the person choose the folder, or another one. A cancel changes nothing. Call it inside the tap. */
export async function connectPhotoFolder(): Promise<PermissionAnswer> {
  const folder = await pickDirectory({ id: HANDLE_KEY, mode: "read", startIn: "pictures" });
  if (folder) {
    await keptDirectories.put(HANDLE_KEY, folder);
    writeName(folder.name);
  }
  return photoFolderPermission();
}

/** Asks for the kept folder, or for a folder when none is kept. Call it inside the tap. */
export async function requestPhotoFolderPermission(): Promise<PermissionAnswer> {
  const folder = await keptPhotoFolder();
  return folder ? answerOf(await requestDirectoryPermission(folder, "read")) : connectPhotoFolder();
}
