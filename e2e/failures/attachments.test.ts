/*
 * Drives attachments through a refused size, a full origin, constant garbage collection and a
 * browser that won't move private files. `pickDocument` makes a file of a given size and passes it
 * through the real file chooser, and the tests then compare what the page shows with what
 * `storedDocuments` finds in storage.
 */
import { mkdtempSync, rmSync, truncateSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { photoFile, sendAttachment } from "../../tools/sendAttachment.ts";
import { startWriting } from "../support/app.ts";
import { button, goHome, row } from "../support/screens.ts";
import { storedDocuments } from "../support/storedFiles.ts";
import { patchNewWorkers } from "../support/workers.ts";
import { field, message, send } from "../support/writing.ts";

/**
 * 50 × 1,024 × 1,024 bytes, the largest size that is accepted: one byte more is refused below.
 */
const LIMIT = 52_428_800;

async function pickDocument(page: Page, bytes: number): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), "orvelline-document-"));
  // Runs when the test ends, also if it fails, and not when this function returns, as the browser
  // may still be reading the file then.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "Plan.pdf");
  writeFileSync(file, "");
  // Stretches the empty file with zeros to the wanted length, without building that many bytes in
  // memory.
  truncateSync(file, bytes);
  await page.getByTestId("composer-tools-trigger").click();
  // The wait begins before the click that opens the chooser, or the event could pass unheard.
  const chooser = page.waitForEvent("filechooser");
  await page.getByTestId("composer-tools-tool-files").click();
  await (await chooser).setFiles(file);
}

async function expectRefusal(page: Page, text: string): Promise<void> {
  await page.getByText(text).waitFor();
  await button(page, "Done").click();
}

it("refuses a file that is too large or finds no room, keeps the largest once, and frees it with the Recycle Bin", async () => {
  const { page, device, server } = await startWriting();
  await field(page).fill("The plan");
  await pickDocument(page, LIMIT + 1);
  await expectRefusal(page, "Choose a document of 50 MiB or less.");

  const browser = await device.context.newCDPSession(page);
  // Half the limit lets a file of exactly `LIMIT` pass the check of its size and fail for want of
  // room, which has a message of its own.
  await browser.send("Storage.overrideQuotaForOrigin", { origin: server.origin, quotaSize: LIMIT / 2 });
  await pickDocument(page, LIMIT);
  await expectRefusal(page, "This device is full");
  expect(await storedDocuments(page)).toEqual([]);
  await browser.send("Storage.overrideQuotaForOrigin", { origin: server.origin });

  for (const count of [1, 2]) {
    await pickDocument(page, LIMIT);
    await page.getByTestId("tray-tile").getByText("50.0 MB").waitFor();
    await send(page);
    await expect.poll(() => page.getByTestId("file-row").count()).toBe(count);
    // The next round must not take this tile for its own.
    await page.getByTestId("tray-tile").waitFor({ state: "detached" });
  }
  // The same document was sent twice and has two rows, but is stored once.
  expect(await storedDocuments(page)).toHaveLength(1);

  await goHome(page);
  await row(page, "Untitled").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).click();
  await button(page, "Move to Recycle Bin").click();
  await page.getByTestId("conversation-filter-trigger").click();
  await page.getByRole("menuitem", { name: "Recycle Bin" }).click();
  await page.getByTestId("trash-empty").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Clear all" }).click();
  await expect.poll(() => storedDocuments(page)).toEqual([]);
});

it("brings every file in while the browser collects its garbage all the time", async () => {
  const { page } = await startWriting();
  for (let count = 1; count <= 5; count++) {
    // Sizes run from 5,242,881 to 5,242,885 bytes, so the five files differ although they hold
    // nothing but zeros.
    await pickDocument(page, LIMIT / 10 + count);
    for (const worker of page.workers()) {
      await worker.evaluate(() => {
        const scope = globalThis as { gc?(): void; collecting?: unknown };
        // The loop comes back to workers that already have their timer, and `??=` keeps them from
        // getting a second one. `gc` exists only where the browser exposes it.
        scope.collecting ??= setInterval(() => scope.gc?.(), 2);
      });
    }
    await expect.poll(() => page.getByTestId("tray-tile").count()).toBe(count);
  }
});

it("keeps a photo where the browser refuses to move private files", async () => {
  const { page } = await startWriting();
  await patchNewWorkers(
    page,
    'FileSystemFileHandle.prototype.move = async () => { throw new DOMException("", "NotAllowedError") }',
  );
  // The patch is meant for new workers, so the page starts again before the photo is attached. The
  // second reload makes it come from storage and not from memory.
  await page.reload();
  await sendAttachment(page, await photoFile(page, 20), "From the coast");
  await page.reload();
  await message(page, "From the coast").getByTestId("attachment-grid").locator("img").waitFor();
});
