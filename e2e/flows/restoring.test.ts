/*
 * Restores a notebook from a zip that a first app has made and a second, new one reads. The
 * worker's jobs can be withheld, which stops a restore at a chosen point so that the test can
 * leave, reload or write in the meantime. The outcome has to be told wherever the user is by then,
 * and a notebook that already has notes must stay as it is. The second test looks at the history
 * after a restore that went through.
 */
import { readFileSync } from "node:fs";
import type { Page } from "playwright-core";
import { it } from "vitest";
import { startSite, startWriting } from "../support/app.ts";
import { openStoragePanel } from "../support/copies.ts";
import { expectConversation } from "../support/expectations.ts";
import { button, goHome, press, row } from "../support/screens.ts";
import { patchNewWorkers } from "../support/workers.ts";
import { field, write } from "../support/writing.ts";

/**
 * Run as a script in the page. Without the folder picker, saving gives a download and restoring
 * asks for a file, both of which a test can handle.
 */
const WITHOUT_FOLDERS = "window.showDirectoryPicker = undefined";

async function makeZip(): Promise<Buffer> {
  const { page } = await startWriting();
  await page.evaluate(WITHOUT_FOLDERS);
  await write(page, "From the old phone");
  await goHome(page);
  await openStoragePanel(page);
  // The wait begins before the press, or a quick download could be missed.
  const [download] = await Promise.all([page.waitForEvent("download"), press(page, "storage-save-now")]);
  // The path is known once the download is complete. Its bytes are read at once, as the browser
  // deletes the file when its context closes.
  return readFileSync(await download.path());
}

/** The intro of a new phone, on the page that can restore a copy. Before the app, a picture was open in the tab. */
async function openIntroAtFolders(): Promise<Page> {
  const app = await startSite();
  const page = await app.open("/icons/icon.svg");
  // Works for loads from here on, before the page's own scripts, so it has to come ahead of the
  // visit to the app.
  await page.addInitScript(WITHOUT_FOLDERS);
  await page.goto(app.server.origin);
  await page.getByTestId("intro-next").click({ clickCount: 4 });
  return page;
}

/** Opens the picker. The answer hands the file over, which a phone may first have to fetch from afar. */
async function openPicker(page: Page, testId: string, buffer: Buffer) {
  // Returns a function and not the result, so the caller decides when the file arrives; the picker
  // stays open until then.
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), press(page, testId)]);
  return () => chooser.setFiles({ name: "copy.zip", mimeType: "application/zip", buffer });
}

/** The worker of the copies never does this job. */
const withhold = (page: Page, job: string) =>
  patchNewWorkers(
    page,
    `addEventListener("message", (event) => {
      if (event.data.path?.[0] === "${job}") event.stopImmediatePropagation();
    });`,
  );

const alert = (page: Page, text: string) => page.getByRole("alertdialog").getByText(text);

it("a restore can be left while the copy is checked, and what ends it is said wherever one is by then", async () => {
  const zip = await makeZip();
  const page = await openIntroAtFolders();
  // Comes before the worker is started, as it reaches new ones only. The check then never ends,
  // and "Checking…" stands long enough to be left by Back.
  await withhold(page, "openCopy");
  await (await openPicker(page, "intro-restore", zip))();
  await alert(page, "Checking…").waitFor();
  await page.goBack();
  await alert(page, "Checking…").waitFor({ state: "detached" });

  // Lifts the first hold; otherwise the copy would be stopped at the check again and never come to
  // the question.
  await page.unrouteAll();
  await withhold(page, "bringIn");
  await (await openPicker(page, "intro-restore", zip))();
  await alert(page, "Restore this copy?").waitFor();
  await button(page, "Restore").last().click();
  await alert(page, "Restoring…").waitFor();
  // A look at the notebook comes first, and until then there is nothing to tell the next start.
  await page.waitForFunction(() => localStorage.getItem("orvelline.storage.restoring"));
  // Cuts the restore off while the notes are being brought in. The stored entry is what lets the
  // next start know of it and report it.
  await page.reload();
  await alert(page, "Couldn’t restore. Nothing was changed.").waitFor();
  await button(page, "OK").click();

  await press(page, "intro-skip");
  await field(page).waitFor();
  await page.goBack();
  await openStoragePanel(page);
  // The file is held back here and handed over after a note was written. By then the notebook is
  // no longer blank, so the copy is refused and "Meanwhile" is all it holds.
  const handOver = await openPicker(page, "storage-restore", zip);
  await page.keyboard.press("Escape");
  await page.getByTestId("storage-panel").waitFor({ state: "hidden" });
  await page.keyboard.press("Escape");
  await row(page, "Untitled").click();
  await write(page, "Meanwhile");
  await handOver();
  await alert(page, "only into a blank notebook").waitFor();
  await button(page, "OK").click();
  await expectConversation(page, ["Meanwhile"]);
});

it("Back doesn't lead into the intro again once it has brought the notes back", async () => {
  const zip = await makeZip();
  const page = await openIntroAtFolders();
  await (await openPicker(page, "intro-restore", zip))();
  await alert(page, "Restore this copy?").waitFor();
  await button(page, "Restore").last().click();
  await row(page, "From the old phone").waitFor();
  // One step has to lead to the picture that was open before the app; with the intro still in the
  // history it would stop there.
  await page.goBack();
  await page.waitForURL("**/icon.svg");
});
