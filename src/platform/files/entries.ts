import { fileNameOf } from "./addresses";
import { type Handles, nullIfAbsent } from "./handles";
import type { Room } from "./room";

/** Far more than a new entry takes, because other programs write too. */
const ROOM_TO_ADD = 1024 * 1024;
/** Two blocks, which even the smallest attachment gives back when it is emptied: removing is the way out of a full disk. */
const ROOM_TO_REMOVE = 8192;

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
    await room.prove(ROOM_TO_ADD);
    return find(true);
  }

  return {
    /** Both make what is missing, with its parents. */
    file: (uri: string) => foundOrMade((create) => handles.file(uri, create)),
    directory: (uri: string) => foundOrMade((create) => handles.directory(uri, create)),
    async move(file: FileSystemFileHandle, toUri: string) {
      const directory = await handles.parent(toUri);
      await room.prove(ROOM_TO_ADD);
      // WebKit knows only the form with both arguments.
      await (file as unknown as MovableFile).move(directory, fileNameOf(toUri));
    },
    /** A directory goes with all in it, whose files must have been emptied. */
    async remove(uri: string) {
      const parent = await handles.parent(uri);
      await room.prove(ROOM_TO_REMOVE);
      await parent.removeEntry(fileNameOf(uri), { recursive: true });
    },
  };
}
