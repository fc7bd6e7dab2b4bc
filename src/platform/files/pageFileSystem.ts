import { createSignal } from "@/lib/listen";
import type { FileLocks, FileReader, FileSystem, FileWork } from "./fileSystem";
import { heldFile } from "./heldFiles";

type Ask = (operation: keyof FileWork, args: unknown[]) => Promise<unknown>;

/** The page's side of the files: it reads and locks by itself, knows the held files, and asks for the rest. */
export function createPageFiles(own: FileReader & FileLocks, ask: Ask) {
  const changes = createSignal<string>();

  /** `changed` are the places among the arguments of the addresses that the operation alters. */
  const asked = <Name extends keyof FileWork>(name: Name, ...changed: number[]) =>
    ((...args: unknown[]) =>
      ask(name, args).finally(() => {
        for (const place of changed) changes.emit(args[place] as string);
      })) as FileWork[Name];

  const fileSystem: FileSystem = {
    ...own,
    read: async (uri) => (heldFile(uri) === undefined ? own.read(uri) : (heldFile(uri) ?? null)),
    exists: async (uri) => (heldFile(uri) === undefined ? own.exists(uri) : heldFile(uri) !== null),
    list: asked("list"),
    sizes: asked("sizes"),
    readTexts: asked("readTexts"),
    sameBytes: asked("sameBytes"),
    directoryBytes: asked("directoryBytes"),
    makeDirectory: asked("makeDirectory"),
    write: asked("write", 0),
    copyWithDigest: asked("copyWithDigest", 1),
    move: asked("move", 0, 1),
    remove: asked("remove", 0),
    removeOlderThan: asked("removeOlderThan", 0),
  };

  return {
    fileSystem,
    onFileChange: changes.subscribe,
    async readFile(uri: string, mimeType?: string): Promise<File | null> {
      // Whoever can't read a file shows the same as for a missing one.
      const file = await fileSystem.read(uri).catch(() => null);
      return file && mimeType ? new File([file], file.name, { type: mimeType }) : file;
    },
  };
}
