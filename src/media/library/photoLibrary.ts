import { createGeneration } from "@/lib/generation";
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

interface Listing {
  folder: FileSystemDirectoryHandle;
  /** Newest first. */
  items: ReadonlyMap<string, PhotoLibraryItem>;
}

/** Sorting by date means looking at every file, so all pages are cut from one listing. */
let listing: Listing | null = null;
const listings = createGeneration();

async function connectedFolder(): Promise<FileSystemDirectoryHandle> {
  const folder = await keptPhotoFolder();
  if (!folder) throw new Error("no photo folder is connected");
  return folder;
}

/** A newer call ends the one before. */
async function list(): Promise<void> {
  const isCurrent = listings.next();
  const folder = await connectedFolder();
  const files = await listFolderFiles(folder, (name) => typeOfName(name) !== null, isCurrent);
  if (!isCurrent()) return;
  const items = new Map<string, PhotoLibraryItem>(
    files.map(({ path, name, size, modifiedAt }) => {
      // With its date and size, so that a file which was written anew is another item, with another picture.
      const id = `${modifiedAt}/${size}/${path}`;
      return [
        id,
        { id, filename: name, mediaType: typeOfName(name)?.startsWith("image/") ? "image" : "video" },
      ];
    }),
  );
  listing = { folder, items };
}

async function page(offset: number, count: number): Promise<PhotoLibraryItem[]> {
  // The person may have connected another folder since.
  if (!listing || !(await listing.folder.isSameEntry(await connectedFolder()))) return [];
  return [...listing.items.values()].slice(offset, offset + count);
}

/** With the type of its extension: the browser's own guess may be missing. Rejects for a file that was written anew. */
async function file({ id, filename }: PhotoLibraryItem): Promise<Blob> {
  const [, size, ...names] = id.split("/");
  const found = await readFolderFile(await connectedFolder(), names.join("/"));
  // Its tile shows another picture. The date alone may be a cloud's, which has just brought the same file.
  if (found.size !== Number(size)) throw new Error("the file has changed since it was listed");
  return found.slice(0, found.size, typeOfName(filename) ?? "");
}

/** The photos and videos of the folder that the person has connected. */
export const photoLibrary = createPhotoLibrary({
  available: photoLibraryAvailable,
  permission: (request) => (request ? requestPhotoFolderPermission() : photoFolderPermission()),
  subscribe: (listener) => watchFolder(keptPhotoFolder(), listener),
  list,
  page,
  has: ({ id }) => listing?.items.has(id) ?? false,
  file,
  resolve: async (item) => chosenMedia(await file(item), item.filename).resolve(),
});
