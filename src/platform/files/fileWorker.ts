import { createMD5 } from "hash-wasm";
import { serveCalls } from "../worker/rpc";
import { privateFiles } from "./privateFiles";
import { forEachChunk } from "./syncFile";

// A worker of its own, so that the database never waits for a copy.
serveCalls(self, {
  ...privateFiles,
  async digest(source: Blob): Promise<string> {
    const digest = await createMD5();
    await forEachChunk(source, (bytes) => digest.update(bytes));
    return digest.digest();
  },
});
