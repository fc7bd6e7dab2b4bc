/*
 * Lets a test put a real directory on disk in the place of one that a person would choose, and
 * read back what is in it afterwards. A test makes a directory and passes it to `willPick` before
 * it presses anything that opens the picker. Then it compares paths or bytes through the listing
 * functions.
 */
import { mkdtempSync, readdirSync, readFileSync, statSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";

/** For `startDevice`: a headless browser can't be asked, so it allows every folder beforehand. */
export const FOLDERS_ALLOWED = {
  preferences: {
    profile: { default_content_setting_values: { file_system_write_guard: 1, file_system_read_guard: 1 } },
  },
};

export const makeDirectory = (): string => mkdtempSync(join(tmpdir(), "orvelline-folder-"));

/** Has the page's folder picker answer this real directory. Only a drop gives a headless browser its handle. */
export async function willPick(page: Page, directory: string): Promise<void> {
  // The promise sits in an object because `evaluateHandle` would wait for a bare one, and the drop
  // that settles it is sent only later.
  const drop = await page.evaluateHandle(() => ({
    done: new Promise<void>((resolve) => {
      const listening = new AbortController();
      async function take(event: DragEvent) {
        // A browser drops only where the drag events before it were cancelled, so all three types
        // come through here.
        event.preventDefault();
        event.stopImmediatePropagation();
        if (event.type !== "drop") return;
        listening.abort();
        const item = event.dataTransfer?.items[0] as unknown as { getAsFileSystemHandle(): Promise<unknown> };
        // Asked for before any `await`, since the event's items are gone once its dispatch ends.
        const handle = await item.getAsFileSystemHandle();
        Object.assign(window, { showDirectoryPicker: async () => handle });
        resolve();
      }
      for (const type of ["dragenter", "dragover", "drop"] as const)
        window.addEventListener(type, take, { capture: true, signal: listening.signal });
    }),
  }));
  const session = await page.context().newCDPSession(page);
  const data = { items: [], files: [directory], dragOperationsMask: 1 };
  for (const type of ["dragEnter", "dragOver", "drop"] as const)
    await session.send("Input.dispatchDragEvent", { type, x: 20, y: 20, data });
  await drop.evaluate(({ done }) => done);
  await session.detach();
}

export function filesIn(directory: string): string[] {
  const paths = readdirSync(directory, { recursive: true, encoding: "utf8" });
  // A file that vanishes after the listing gives undefined here and is left out.
  return paths.filter((path) => statSync(join(directory, path), { throwIfNoEntry: false })?.isFile()).sort();
}

/** Every file's bytes, by its path. */
export const contentsOf = (directory: string): Record<string, string> =>
  Object.fromEntries(filesIn(directory).map((path) => [path, readFileSync(join(directory, path), "latin1")]));
