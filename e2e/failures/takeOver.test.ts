/*
 * Cuts off an import, an export and a save in the middle and moves the notebook to a second tab.
 * In each test a worker is patched to hang at a chosen method, the work is started and `stopped`
 * awaited, and only then does takeOver press “Use here” in a new page. What follows is checked
 * there: the draft and the file, the exported PDF, or the copy in a folder on the disk.
 */
import { readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { attachFile, sendAttachment } from "../../tools/sendAttachment.ts";
import { type RunningApp, startApp, startWriting } from "../support/app.ts";
import { openStoragePanel } from "../support/copies.ts";
import { expectConversation } from "../support/expectations.ts";
import { FOLDERS_ALLOWED, filesIn, makeDirectory, willPick } from "../support/folders.ts";
import { button, chooseForRow, exportAs, goHome, heading, press, row } from "../support/screens.ts";
import { storedDocuments } from "../support/storedFiles.ts";
import { patchNewWorkers } from "../support/workers.ts";
import { type, write } from "../support/writing.ts";

/** The tab that loses the notebook must say just that, and nothing of the work that it had to drop. */
async function takeOver({ open }: RunningApp, owner: Page, path: string): Promise<Page> {
  const page = await open(path);
  await button(page, "Use here").click();
  await heading(owner, "Orvelline is open elsewhere").waitFor();
  await page.locator('[data-place="top"]').waitFor();
  // Counting doesn't wait, so it comes after the new page shows its top, when the old one has had
  // time to put up a message.
  expect(await owner.getByRole("alertdialog").or(owner.getByTestId("undo-feedback")).count()).toBe(0);
  return page;
}

/** Stops the next worker that calls this for good. `stopped` resolves when one has. */
async function stopWorkersAt(page: Page, method: string, condition = "true") {
  // The original runs first, so its effect is real and just the answer is withheld: the caller
  // waits on a promise that never settles. The condition is evaluated inside the replaced function
  // and may use `this` and `args`.
  await patchNewWorkers(
    page,
    `const original = ${method};
    ${method} = function (...args) {
      const result = original.apply(this, args);
      if (!(${condition})) return result;
      Promise.resolve(result).then(() => console.log("stopped"));
      return new Promise(() => {});
    };`,
  );
  // The promise is wrapped in an object because an async function that returned it bare would make
  // its caller wait for the event before it could start the work that causes it.
  return { stopped: page.waitForEvent("console", (line) => line.text() === "stopped") };
}

it("during an import the new tab keeps the draft, says what was cut off, and takes the file again", async () => {
  const app = await startWriting();
  const file = { name: "Plan.txt", content: "The plan" };
  // Between the two moves of its commit.
  const { stopped } = await stopWorkersAt(app.page, "FileSystemFileHandle.prototype.move");
  // The page loads again so that its workers start with the patch in place.
  await app.page.reload();
  await expectConversation(app.page, []);
  await type(app.page, "With the plan");
  // It never ends.
  attachFile(app.page, file).catch(() => {});
  await stopped;

  const page = await takeOver(app, app.page, app.path);
  await page.getByText("Document import was interrupted.").waitFor();
  await button(page, "Done").click();
  await expectConversation(page, [], "With the plan");
  await sendAttachment(page, file);
  await press(page, "file-row");
  await page.getByText("The plan", { exact: true }).waitFor();
  // The interrupted attempt must leave no second document beside the one just sent.
  expect(await storedDocuments(page)).toHaveLength(1);
});

it("during an export the old tab drops it quietly, and the new one can make it", async () => {
  const app = await startWriting();
  await write(app.page, "For the printer");
  await goHome(app.page);
  const { stopped } = await stopWorkersAt(app.page, "self.fetch");
  await chooseForRow(app.page, "For the printer", "Share");
  await button(app.page, "PDF").click();
  await stopped;

  const page = await takeOver(app, app.page, "/");
  await chooseForRow(page, "For the printer", "Share");
  expect((await exportAs(page, "PDF")).content).toMatch(/^%PDF/);
});

it("during a save the new tab finishes the copy by itself", async () => {
  const directory = makeDirectory();
  onTestFinished(() => rmSync(directory, { recursive: true, force: true }));
  const app = await startWriting(startApp({ ...FOLDERS_ALLOWED, serviceWorkers: "block" }));
  await write(app.page, "Before the folder");
  await goHome(app.page);
  await openStoragePanel(app.page);
  await willPick(app.page, directory);
  await press(app.page, "storage-create");
  await app.page.getByText(/^Last saved/).waitFor();

  // The new state is written by then, and the manifest is open.
  const { stopped } = await stopWorkersAt(
    app.page,
    "FileSystemFileHandle.prototype.createWritable",
    'this.name === "manifest.json"',
  );
  await app.page.goto(app.server.origin);
  await row(app.page, "Before the folder").click();
  await write(app.page, "During the save");
  await stopped;

  const page = await takeOver(app, app.page, "/");
  const manifest = join(directory, "Orvelline", ".orvelline", "manifest.json");
  // The manifest still counts one message when the old tab hangs, as its new content is never
  // written. It counts two once the new tab has written it, without a further message being sent.
  await expect.poll(() => JSON.parse(readFileSync(manifest, "utf8")).counts.messages).toBe(2);
  // Chromium keeps what is written to an open file in a .crswap file beside it, so the one of the
  // old tab has to go too.
  await expect.poll(() => filesIn(directory).filter((path) => path.endsWith(".crswap"))).toEqual([]);
  await openStoragePanel(page);
  await page.getByText(/^Last saved/).waitFor();
});
