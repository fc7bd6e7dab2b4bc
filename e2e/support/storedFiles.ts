import type { Sqlite3Static } from "@sqlite.org/sqlite-wasm";
import type { Page } from "playwright-core";
import { dataWorkerOf } from "./dataWorker.ts";

/** Closes the notebook of an instrumented build, which leaves all of it in one file, and runs a script on that file. */
export async function closeAndRun(page: Page, name: string, sql = "SELECT 1"): Promise<void> {
  await page.evaluate(() => orvelline.db.close());
  await dataWorkerOf(page).evaluate(
    async ({ name, sql }) => {
      const sqlite3: Sqlite3Static = await Reflect.get(self, "engine");
      const db = new (await sqlite3.installOpfsSAHPoolVfs({})).OpfsSAHPoolDb(`/${name}`);
      db.exec(`PRAGMA locking_mode = exclusive; ${sql}`).close();
    },
    { name, sql },
  );
}

/**
 * Leaves the app, answers the bytes of one of its files as Base64 and, if others are given, puts those in their
 * place. The pool keeps a file under a random name, behind a header that begins with the real one.
 */
export async function storedFile(page: Page, name: string, replacement?: string): Promise<string> {
  await page.goto(new URL("/icons/icon.svg", page.url()).href);
  return page.evaluate(
    async ({ name, replacement }) => {
      const HEADER_BYTES = 4096;
      const root = await navigator.storage.getDirectory();
      const pool = await (await root.getDirectoryHandle("SQLite")).getDirectoryHandle(".opaque");
      // The files of a worker that has just ended come free a little later.
      const whenFree = async <Result>(access: () => Promise<Result>): Promise<Result> =>
        access().catch((error) =>
          error.name === "NoModificationAllowedError" ? whenFree(access) : Promise.reject(error),
        );

      for await (const handle of pool.values()) {
        if (handle.kind !== "file") continue;
        const writer = await whenFree(() => handle.createWritable());
        const bytes = new Uint8Array(await (await handle.getFile()).arrayBuffer());
        const header = bytes.slice(0, HEADER_BYTES);
        const found = new TextDecoder().decode(header).startsWith(`/${name}\0`);
        if (found && replacement !== undefined) {
          await writer.write(
            new Blob([header, Uint8Array.from(atob(replacement), (byte) => byte.charCodeAt(0))]),
          );
          await writer.close();
        } else await writer.abort();
        if (found)
          return btoa(Array.from(bytes.subarray(HEADER_BYTES), (byte) => String.fromCharCode(byte)).join(""));
      }
      throw new Error(`There is no file "${name}".`);
    },
    { name, replacement },
  );
}

/** The entries of the import store for documents. */
export function storedDocuments(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    let directory = await navigator.storage.getDirectory();
    for (const name of ["documents", "orvelline", "imports", "documents"])
      directory = await directory.getDirectoryHandle(name);
    const names: string[] = [];
    for await (const name of directory.keys()) names.push(name);
    return names;
  });
}
