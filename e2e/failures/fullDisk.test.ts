/*
 * Takes away the app's room to write and checks that it says so, keeps what the person has, and
 * goes on once there is room. `fillDisk` limits the quota of the app's origin and answers a
 * function that lifts the limit, so a test fills, meets the refusal, makes room and repeats the
 * same step. localStorage is filled separately with ballast, and the refusal of a person's own
 * folder is played by patched workers. Where it matters, a reload or a new page shows that the
 * result was stored.
 */
import { rmSync } from "node:fs";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { attachFile, photoFile, pickFile } from "../../tools/sendAttachment.ts";
import { type RunningApp, startApp, startSite, startWriting } from "../support/app.ts";
import { confirmRestore, openStoragePanel } from "../support/copies.ts";
import { expectConversation } from "../support/expectations.ts";
import { FOLDERS_ALLOWED, makeDirectory, willPick } from "../support/folders.ts";
import {
  button,
  firstNote,
  goHome,
  heading,
  press,
  reloadAtRest,
  row,
  turnPhoto,
} from "../support/screens.ts";
import { patchNewWorkers } from "../support/workers.ts";
import { field, send, type, write } from "../support/writing.ts";

const draftNotSaved = (page: Page) => page.getByText("Couldn’t save your draft. This device may be full.");

/** Leaves the app's files no room to grow, and answers the way to make room again. */
async function fillDisk({ device, server: { origin } }: RunningApp, page: Page) {
  const browser = await device.context.newCDPSession(page);
  // One byte is less than the app already uses, so its files can't grow, while reading goes on.
  await browser.send("Storage.overrideQuotaForOrigin", { origin, quotaSize: 1 });
  // Without a `quotaSize` the browser goes back to its usual quota.
  return () => browser.send("Storage.overrideQuotaForOrigin", { origin });
}

/** Sends until one is refused: the browser gives an open file some room in advance. Answers what was sent. */
async function sendUntilRefused(page: Page): Promise<{ sent: string[]; refused: string }> {
  const refusal = page.getByText(/^Message wasn’t sent\. The disk seems to be full/);
  const sent: string[] = [];
  for (;;) {
    // The full stop keeps "Note 1." from also matching "Note 10.".
    const text = `Note ${sent.length + 1}.`;
    await field(page).fill(text);
    await page.getByTestId("composer-send").click();
    // Either the refusal appears or the field is empty again, which shows its placeholder.
    // `isVisible` doesn't wait, so it can tell the two apart only after this.
    await refusal.or(page.getByTestId("composer-placeholder")).waitFor();
    // The refused text isn't among the sent ones: it stays in the field, and callers expect it
    // there as the draft.
    if (await refusal.isVisible()) return { sent, refused: text };
    sent.push(text);
  }
}

/** Types until a draft is refused: the first may still find the room that a message didn't. Answers what was typed. */
async function typeUntilRefused(page: Page): Promise<string> {
  let typed = "";
  // Each try adds the same words to the page and to `typed`, so the answer is exactly what the
  // field has gained, however many tries it took.
  const typeMore = async () => {
    await type(page, " And more.");
    typed += " And more.";
    return draftNotSaved(page).isVisible();
  };
  // A draft is written when the typing pauses.
  await expect.poll(typeMore, { interval: 500 }).toBe(true);
  return typed;
}

function fillLocalStorage(page: Page): Promise<void> {
  return page.evaluate(() => {
    let ballast = "";
    // Tries 8,388,608 characters first, then half as many each time, and keeps what fits. With
    // room for 5,000,000, the first size fails, 4,194,304 fits, the next two fail and 524,288
    // fits, and so on down to a single character.
    for (let size = 2 ** 23; size >= 1; size /= 2) {
      try {
        localStorage.setItem("orvelline.journal.ballast", ballast + "x".repeat(size));
        // Reached only if `setItem` didn't throw. After a refusal the old value stays stored, and
        // `ballast` still equals it.
        ballast += "x".repeat(size);
      } catch {
        // Half as much may still fit.
      }
    }
  });
}

it("on a full disk it says what wasn't saved, still opens the notebook, and goes on once there is room", async () => {
  const app = await startWriting();
  const { page } = app;
  await write(page, "While there was room");
  const makeRoom = await fillDisk(app, page);
  const { sent, refused } = await sendUntilRefused(page);
  const stored = ["While there was room", ...sent];
  await expectConversation(page, stored, refused);

  // The limit belongs to the origin and outlasts the reload, so the notebook has to open without
  // room to write.
  await page.reload();
  await expectConversation(page, stored, refused);
  const typed = await typeUntilRefused(page);

  await makeRoom();
  await send(page);
  await draftNotSaved(page).waitFor({ state: "detached" });
  await page.reload();
  // The refused text and what was typed behind it were in one field, so they make one message,
  // such as "Note 3. And more.".
  await expectConversation(page, [...stored, refused + typed]);
});

it("a first start on a full disk asks for room", async () => {
  const app = await startSite();
  // An icon has the app's origin but doesn't start the app, so the disk is full before the first
  // start.
  const page = await app.open("/icons/icon.svg");
  const makeRoom = await fillDisk(app, page);
  await page.goto(app.server.origin);
  await heading(page, "This device is full").waitFor();
  await makeRoom();
  await button(page, "Start again").click();
  await page.getByTestId("intro-skip").click();
  await write(page, "Room at last");
});

it("with localStorage full it writes on, and doesn't drop a first note that it couldn't keep", async () => {
  const { page, open, path } = await startWriting();
  await fillLocalStorage(page);
  await write(page, "Sent without a journal");
  await type(page, "Kept by the database");
  await goHome(page);

  await button(page, "New conversation").click();
  // 570 characters, for which the ballast leaves no room.
  await firstNote(page).fill("A first note that is longer than any room that was left. ".repeat(10));
  await button(page, "Draft").click();
  // The note is still open after the refusal. Its text is read now, to be compared with what a new
  // page finds.
  await draftNotSaved(page).waitFor();
  const note = await firstNote(page).inputValue();
  await page.evaluate(() => localStorage.removeItem("orvelline.journal.ballast"));
  // The same button closes the note now that it can be kept.
  await button(page, "Draft").click();
  await firstNote(page).waitFor({ state: "detached" });
  await page.close();

  const next = await open(path);
  await expectConversation(next, ["Sent without a journal"], "Kept by the database");
  await goHome(next);
  await button(next, "New conversation").click();
  expect(await firstNote(next).inputValue()).toBe(note);
});

/**
 * `failure` becomes part of a regular expression, so its full stops match any character. `.*`
 * allows more words before the reason.
 */
const toldOfFullDisk = (page: Page, failure: string) =>
  page
    .getByText(new RegExp(`^${failure}.* The disk seems to be full`))
    .first()
    .waitFor();

/** Starts the page anew, and notes each call by which a worker would add, move or remove a private file or directory. */
async function watchEntries(page: Page) {
  // Opening a file for reading uses the same two calls as making one, so they count only with
  // `create`. A name is sent before its call runs, so an attempt that fails is noted as well.
  await patchNewWorkers(
    page,
    `const changes = new BroadcastChannel("entries");
    const watch = ({ prototype }, name, changesEntries = () => true) => {
      const call = prototype[name];
      prototype[name] = function (...args) {
        if (changesEntries(args)) changes.postMessage(name);
        return call.apply(this, args);
      };
    };
    watch(FileSystemDirectoryHandle, "getFileHandle", ([, options]) => options?.create);
    watch(FileSystemDirectoryHandle, "getDirectoryHandle", ([, options]) => options?.create);
    watch(FileSystemDirectoryHandle, "removeEntry");
    watch(FileSystemFileHandle, "move");`,
  );
  await page.reload();
  await field(page).click();
  // The list stays in the page and goes on growing behind the handle; `jsonValue` copies what it
  // holds at that moment.
  return page.evaluateHandle(() => {
    const changes: string[] = [];
    new BroadcastChannel("entries").onmessage = ({ data }) => changes.push(data);
    return changes;
  });
}

it("attaching on a full disk adds, moves and removes no file, and goes on once there is room", async () => {
  const app = await startWriting();
  const { page } = app;
  await write(page, "While there was room");
  const changes = await watchEntries(page);
  const photo = await photoFile(page, 0);
  const makeRoom = await fillDisk(app, page);
  // The photo comes first and last, so a file that was refused is also tried again.
  for (const file of [photo, { name: "Plan.txt", content: "The plan" }, photo]) {
    await pickFile(page, file);
    const notice = page.getByRole("alertdialog", { name: "This device is full" });
    await notice.getByRole("button").click();
    // An old notice must not be taken for the next file's.
    await notice.waitFor({ state: "detached" });
  }
  expect(await changes.jsonValue()).toEqual([]);

  await makeRoom();
  await attachFile(page, photo);
  // Shows that the watch does hear changes, without which the empty list above would mean nothing.
  expect(await changes.jsonValue()).toContain("getFileHandle");
  await send(page);
  const sentPhoto = page.getByTestId("media-tile").locator("img");
  await sentPhoto.waitFor();
  await reloadAtRest(page);
  await sentPhoto.waitFor();
  // The empty text is the message that has only the photo.
  await expectConversation(page, ["While there was room", ""]);
});

it("an edit, a zip and a restore each say that the disk is full, and succeed once there is room", async () => {
  const app = await startWriting();
  const { page } = app;
  await attachFile(page, await photoFile(page, 0));
  await turnPhoto(page);
  let makeRoom = await fillDisk(app, page);
  await press(page, "media-editor-done");
  await toldOfFullDisk(page, "Could not save the edit");
  await makeRoom();
  // The editor stayed open after the refusal, so the edit is saved by pressing the same button
  // again.
  await press(page, "media-editor-done");
  await page.getByTestId("media-editor").waitFor({ state: "detached" });
  await field(page).fill("Upright");
  await send(page);

  const withoutFolders = "window.showDirectoryPicker = undefined";
  // Without the folder picker the copy comes as a download, which the test can pick up and restore
  // elsewhere.
  await page.evaluate(withoutFolders);
  await goHome(page);
  await openStoragePanel(page);
  makeRoom = await fillDisk(app, page);
  await press(page, "storage-save-now");
  await toldOfFullDisk(page, "Couldn’t save the last copy");
  await makeRoom();
  // The wait for the download starts together with the press, or a quick one could be missed.
  const [zip] = await Promise.all([page.waitForEvent("download"), press(page, "storage-save-now")]);

  const other = await startSite();
  const next = await other.open("/icons/icon.svg");
  // An init script runs again at each load. A change by `evaluate` would be lost with the `goto`
  // that follows.
  await next.addInitScript(withoutFolders);
  await next.goto(other.server.origin);
  await next.getByTestId("intro-next").click({ clickCount: 4 });
  // Used for the refused restore and for the one that succeeds, as the file has to be chosen anew.
  async function pickZip() {
    const [chooser] = await Promise.all([next.waitForEvent("filechooser"), press(next, "intro-restore")]);
    await chooser.setFiles(await zip.path());
  }
  makeRoom = await fillDisk(other, next);
  await pickZip();
  await next.getByRole("alertdialog").getByRole("button", { name: "Restore" }).click();
  await toldOfFullDisk(next, "Couldn’t restore");
  await button(next, "OK").click();
  await makeRoom();
  await pickZip();
  await confirmRestore(next);
  await row(next, "Untitled").click();
  await next.getByTestId("media-tile").locator("img").waitFor();
});

it("a save says when the folder's disk has no room for a file, or none at all", async () => {
  const directory = makeDirectory();
  onTestFinished(() => rmSync(directory, { recursive: true, force: true }));
  // Playwright's routes miss requests that a service worker answers, and this test relies on
  // routes until `unrouteAll`.
  const { page } = await startWriting(startApp({ ...FOLDERS_ALLOWED, serviceWorkers: "block" }));
  await attachFile(page, { name: "Plan.txt", content: "The plan" });
  await field(page).fill("With the plan");
  await send(page);
  await goHome(page);
  await openStoragePanel(page);
  await willPick(page, directory);

  // No quota covers a person's own folder, so the browser's refusal is played here.
  const refuse = (names: RegExp) =>
    patchNewWorkers(
      page,
      `const { createWritable } = FileSystemFileHandle.prototype;
      FileSystemFileHandle.prototype.createWritable = async function () {
        if (${names}.test(this.name)) throw new DOMException("No space", "QuotaExceededError");
        return createWritable.call(this);
      };`,
    );
  // In the template the expression becomes its own source, `/Plan/`. Other names can still be
  // written, so the save succeeds in part and says "Saved, but".
  await refuse(/Plan/);
  await press(page, "storage-create");
  await toldOfFullDisk(page, "Saved, but some photos or files could not be copied");
  // `/./` matches every name of at least one character, so this save can write no file at all.
  await refuse(/./);
  await press(page, "storage-save-now");
  await toldOfFullDisk(page, "Couldn’t save the last copy");
  // Takes the refusals away, so that the same button now has to end in a complete save.
  await page.unrouteAll();
  await press(page, "storage-save-now");
  await page.getByText(/^Last saved/).waitFor();
});
