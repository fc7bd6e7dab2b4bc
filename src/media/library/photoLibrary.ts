import { listFolderFiles, readFolderFile, watchFolder } from "@/platform/capture/folderFiles";
import {
  keptPhotoFolder,
  photoFolderPermission,
  requestPhotoFolderPermission,
} from "@/platform/capture/photoFolder";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import { mediaMimeType } from "../import/mediaValidation";
import { chosenMedia } from "../import/pickedMedia";
import { createPhotoLibrary, type PhotoLibraryItem } from "./libraryReader";

/** Whether this browser can have a library at all; a person still has to connect a folder. */
export const photoLibraryAvailable = canPickDirectory;

const typeOfName = (name: string) => mediaMimeType(encodeURIComponent(name));

/** Sorting by date means looking at every file, so the later pages are cut from the list of the first. */
let listed = new Map<string, PhotoLibraryItem>();

async function connectedFolder(): Promise<FileSystemDirectoryHandle> {
  const folder = await keptPhotoFolder();
  if (!folder) throw new Error("no photo folder is connected");
  return folder;
}

async function listItems(): Promise<Map<string, PhotoLibraryItem>> {
  const files = await listFolderFiles(await connectedFolder(), (name) => typeOfName(name) !== null);
  return new Map(
    files.map(({ path, name, modifiedAt }) => {
      // With its date, so that a file which was written anew is another item, with another picture.
      const id = `${modifiedAt}/${path}`;
      return [
        id,
        { id, filename: name, mediaType: typeOfName(name)?.startsWith("image/") ? "image" : "video" },
      ];
    }),
  );
}

/** With the type of its extension: the browser's own guess may be missing. */
async function file({ id, filename }: PhotoLibraryItem): Promise<Blob> {
  const found = await readFolderFile(await connectedFolder(), id.slice(id.indexOf("/") + 1));
  return found.slice(0, found.size, typeOfName(filename) ?? "");
}

/** The photos and videos of the folder that the person has connected. */
export const photoLibrary = createPhotoLibrary({
  available: photoLibraryAvailable,
  permission: (request) => (request ? requestPhotoFolderPermission() : photoFolderPermission()),
  subscribe: (listener) => watchFolder(keptPhotoFolder(), listener),
  async page(offset, count) {
    if (offset === 0) listed = await listItems();
    return [...listed.values()].slice(offset, offset + count);
  },
  has: ({ id }) => listed.has(id),
  file,
  resolve: async (item) => chosenMedia(await file(item), item.filename).resolve(),
});
