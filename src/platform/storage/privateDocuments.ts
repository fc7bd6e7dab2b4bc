/** The worker's half of `files`: only a worker may write private files in every browser. */

import { DOCUMENTS_URI, fileUri } from "../files/addresses";
import { createEntries } from "../files/entries";
import { browserHandles, nullIfAbsent } from "../files/handles";
import { browserRoom } from "../files/room";
import { openSync } from "../files/syncFile";

const entries = createEntries(browserHandles, browserRoom);

async function writeNow(name: string, text: string, mode: "append" | "replace"): Promise<number> {
  const file = await openSync(await entries.file(fileUri(DOCUMENTS_URI, name)));
  try {
    if (mode === "replace") file.truncate(0);
    file.write(new TextEncoder().encode(text), { at: file.getSize() });
    return file.getSize();
  } finally {
    file.close();
  }
}

// A file takes one handle at a time, so writes stand in line.
let lastWrite: Promise<unknown> = Promise.resolve();

export const privateDocuments = {
  async sizes(): Promise<Map<string, number>> {
    const sizes = new Map<string, number>();
    const directory = await browserHandles.directory(DOCUMENTS_URI).catch(nullIfAbsent);
    for await (const entry of directory?.values() ?? []) {
      if (entry.kind === "file") sizes.set(entry.name, (await entry.getFile()).size);
    }
    return sizes;
  },
  /** Answers the file's new size. */
  write(name: string, text: string, mode: "append" | "replace"): Promise<number> {
    const written = lastWrite.then(() => writeNow(name, text, mode));
    lastWrite = written.catch(() => {});
    return written;
  },
};
