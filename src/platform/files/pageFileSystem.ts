import { createSignal } from "@/lib/listen";
import type { FileLocks, FileReader, FileSystem, FileWork } from "./fileSystem";
import { heldFile } from "./heldFiles";

type CallWorker = (operation: keyof FileWork, args: unknown[]) => Promise<unknown>;

/** The page's side of the files: it reads and locks by itself, knows the held files, and has a worker do the rest. */
export function createPageFiles(own: FileReader & FileLocks, callWorker: CallWorker) {
  const changes = createSignal<string>();

  /** `changed` are the positions of the arguments that name a changed file. */
  const asked = <Name extends keyof FileWork>(name: Name, ...changed: number[]) =>
    ((...args: unknown[]) =>
      callWorker(name, args).finally(() => {
        for (const position of changed) changes.emit(args[position] as string);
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
      // A file that can't be read is shown like a missing one.
      const file = await fileSystem.read(uri).catch(() => null);
      return file && mimeType ? new File([file], file.name, { type: mimeType }) : file;
    },
  };
}
