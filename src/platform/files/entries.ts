import { nameOf } from "@/lib/errors";
import { fileNameOf } from "./addresses";
import { type Handles, nullIfAbsent } from "./handles";
import type { Room } from "./room";

interface MovableFile {
  move(directory: FileSystemDirectoryHandle, name: string): Promise<void>;
}

/**
 * All that changes which private files and directories there are. Chromium lists them in a small database of its
 * own; when a change can't be noted there for want of room, it repairs the list, and may drop the folders that
 * hold the whole notebook. So each change first proves that there is room, and touches nothing if there is none.
 */
export function createEntries(handles: Handles, room: Room) {
  async function foundOrMade<Handle>(find: (create: boolean) => Promise<Handle>): Promise<Handle> {
    const found = await find(false).catch(nullIfAbsent);
    if (found) return found;
    await room.prove();
    return find(true);
  }

  return {
    /** Both make what is missing, with its parents. */
    file: (uri: string) => foundOrMade((create) => handles.file(uri, create)),
    directory: (uri: string) => foundOrMade((create) => handles.directory(uri, create)),
    /** Answers whether it only copied the file, which is then still to be removed. */
    async move(file: FileSystemFileHandle, toUri: string): Promise<boolean> {
      const directory = await handles.parent(toUri);
      await room.prove();
      try {
        // WebKit knows only the form with both arguments.
        await (file as unknown as MovableFile).move(directory, fileNameOf(toUri));
        return false;
      } catch (error) {
        if (nameOf(error) !== "NotAllowedError") throw error;
      }
      // Chromium 123 and older refuse it on Android. Such a stream fills the new file in one step, when it is closed.
      const copy = await directory.getFileHandle(fileNameOf(toUri), { create: true });
      const stream = await copy.createWritable();
      await stream.write(await file.getFile());
      await stream.close();
      return true;
    },
    /** A directory goes with all in it. Its files must have been emptied, and what that has freed is room enough. */
    async remove(uri: string, freedBytes: number) {
      const parent = await handles.parent(uri);
      if (freedBytes === 0) await room.prove();
      await parent.removeEntry(fileNameOf(uri), { recursive: true });
    },
  };
}
