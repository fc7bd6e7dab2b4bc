import { DOCUMENTS_URI } from "../files/addresses";
import type { Caller } from "../worker/rpc";

/** A directory of the app's private files. Look-ups answer at once, from an index kept on the page. */
export interface FileDirectory {
  exists(name: string): boolean;
  /** In bytes; 0 for a file that doesn't exist. */
  size(name: string): number;
  uri(name: string): string;
  /** Both create the file when it is missing. */
  append(name: string, text: string): Promise<void>;
  replace(name: string, text: string): Promise<void>;
}

let markOpen = (_worker: Caller) => {};
// The index is read only after the first paint, and the timings of the start are written before that.
const opened = new Promise<Caller>((resolve) => {
  markOpen = resolve;
});
let sizes = new Map<string, number>();

async function write(name: string, text: string, mode: "append" | "replace"): Promise<void> {
  const worker = await opened;
  sizes.set(name, await worker.call<number>(["documents", "write"], [name, text, mode]));
}

export const files: { documents: FileDirectory } = {
  documents: {
    exists: (name) => sizes.has(name),
    size: (name) => sizes.get(name) ?? 0,
    uri: (name) => `${DOCUMENTS_URI}/${encodeURIComponent(name)}`,
    append: (name, text) => write(name, text, "append"),
    replace: (name, text) => write(name, text, "replace"),
  },
};

/** Reads the index from the worker, which then does the writing, also of what has waited for it. */
export async function openFiles(caller: Caller): Promise<void> {
  try {
    sizes = await caller.call<Map<string, number>>(["documents", "sizes"]);
  } finally {
    markOpen(caller);
  }
}
