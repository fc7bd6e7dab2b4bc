/*
 * Saves notebooks to a real directory or a zip file, restores them in other notebooks, and checks
 * the files on disk as well as the pages. start provides the directory and any number of
 * notebooks, and most checks compare readEverything between notebooks or contentsOf before and
 * after a step. A folder belongs to the notebook that last took it over, and the tests try to
 * break that by emptying it, swapping its mark, losing the database or removing a file. The steps
 * build on one another, so the message counts and snapshots depend on everything written before
 * them.
 */
import { mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { whenOpen } from "../../tools/device.ts";
import { startApp } from "../support/app.ts";
import {
  confirmRestore,
  FAMILY_TITLE,
  openStoragePanel,
  readEverything,
  writeEverything,
} from "../support/copies.ts";
import { contentsOf, FOLDERS_ALLOWED, filesIn, makeDirectory, willPick } from "../support/folders.ts";
import { banner, button, goHome, press, row } from "../support/screens.ts";
import { storedFile } from "../support/storedFiles.ts";
import { field, write } from "../support/writing.ts";

/** The folder holds all that was written, and the look after its attachments, which follows each save, has ended. */
async function whenSaved(page: Page): Promise<void> {
  // The stored mark begins with the count of changes that the last save covered. The space after
  // the number matters: a count of 12 must not match a mark that begins with 123. With no mark yet
  // the answer is undefined, and the poll goes on.
  await expect
    .poll(() =>
      page.evaluate(async () => {
        const { content } = await orvelline.db.portable.changeCounts();
        return localStorage.getItem("orvelline.storage.savedChanges")?.startsWith(`${content} `);
      }),
    )
    .toBe(true);
  // The folder's worker bears the same name as the data worker, and ends with its work.
  await expect
    .poll(() => page.workers().filter((worker) => worker.url().includes("/worker-")))
    .toHaveLength(1);
}

/** A real directory, and as many notebooks as are asked for: each has a site of its own, as on another device. */
async function start() {
  // Before the app, so that it goes after that has ended.
  const directory = makeDirectory();
  onTestFinished(() => rmSync(directory, { recursive: true, force: true }));
  const { device, server } = await startApp({
    build: "instrumented",
    serviceWorkers: "block",
    ...FOLDERS_ALLOWED,
  });
  let sites = 0;
  // Browsers keep storage apart by origin, so site-1 and site-2 share nothing, although one server
  // and one browser serve both.
  const newNotebook = async () =>
    whenOpen(await device.open(`http://site-${++sites}.localhost:${server.port}/`));
  return { device, directory, root: join(directory, "Orvelline"), newNotebook };
}

async function toFolderScene(page: Page): Promise<Page> {
  await page.getByTestId("intro-next").click({ clickCount: 4 });
  return page;
}

/**
 * Skipping the intro opens the first conversation, and going back from there leads to the home.
 */
async function skipToHome(page: Page): Promise<void> {
  await press(page, "intro-skip");
  await field(page).waitFor();
  await page.goBack();
}

/** From the folder scene to the intro's last one. */
async function saveFromIntro(page: Page, directory: string): Promise<void> {
  // Runs inside the page and fills the notebook before the folder is picked, so the first save
  // already holds everything.
  await page.evaluate(writeEverything, FAMILY_TITLE);
  await willPick(page, directory);
  await press(page, "intro-folder");
  await page.getByTestId("intro-start").waitFor();
}

it("brings everything back from a real folder, which is the new notebook's from then on", async () => {
  const { directory, root, newNotebook } = await start();
  // Somebody else's file beside the copy. It has to outlive all the saves below.
  mkdirSync(join(directory, "snapshots"));
  writeFileSync(join(directory, "snapshots", "mine.txt"), "mine");
  const old = await toFolderScene(await newNotebook());
  // No save can succeed while a file has the hidden directory's name.
  mkdirSync(root);
  writeFileSync(join(root, ".orvelline"), "");
  await willPick(old, directory);
  await press(old, "intro-folder");
  await old.getByTestId("storage-message").getByText("Couldn’t save the last copy.").waitFor();
  rmSync(root, { recursive: true });
  // The failed save has left the intro at its folder scene, so the same press can be tried again.
  await saveFromIntro(old, directory);

  const page = await newNotebook();
  await skipToHome(page);
  await openStoragePanel(page);
  await willPick(page, directory);
  await press(page, "storage-restore");
  await page.getByText(/^1 conversation and 6 messages will be restored\..* saved on /).waitFor();
  await confirmRestore(page);
  expect(await page.evaluate(readEverything)).toEqual(await old.evaluate(readEverything));
  // Searching shows that the restored messages can be found too, not only read.
  const hits = await page.evaluate(async () =>
    JSON.stringify(await orvelline.db.search.searchGlobal("night")),
  );
  expect(hits).toContain("train");

  // What a kill in the middle of a write leaves behind.
  writeFileSync(join(root, ".orvelline", "state.json.crswap"), "torn");
  await row(page, FAMILY_TITLE).click();
  await write(page, "Back again");
  // Looked up once, as the restored copy already has this file. Only its content is read again
  // until the new message arrives.
  const conversation = filesIn(root).find((path) => path.endsWith("travel.md")) ?? "";
  await expect.poll(() => readFileSync(join(root, conversation), "utf8")).toContain("Back again");
  // One check for two rules: the torn file is cleared away, and the foreign one is left alone.
  await expect
    .poll(() => filesIn(directory).filter((path) => /crswap|mine/.test(path)))
    .toEqual([join("snapshots", "mine.txt")]);

  // A sync program empties the folder while nobody writes.
  await whenSaved(page);
  // Paths with "previous" are left out, because the copy made anew below is expected to have none.
  const files = filesIn(root).filter((path) => !path.includes("previous"));
  rmSync(root, { recursive: true });
  mkdirSync(root);
  await page.reload();
  // A cloud that is about to fill it looks the same, until an hour has passed.
  const goneAt = (ms: number | null) =>
    page.evaluate((ms) => {
      // Given null this only reads the time at which the copy was found missing. Given a number it
      // sets that time first.
      const key = "orvelline.storage.copyGoneMs";
      if (ms) localStorage.setItem(key, `${ms}`);
      return localStorage.getItem(key);
    }, ms);
  await expect.poll(() => goneAt(null)).not.toBeNull();
  // The loss has been noted, but nothing may be written into the folder yet.
  expect(filesIn(root)).toEqual([]);
  // 3,600,000 ms are one hour, so the loss now looks old enough, and the reload makes the app look
  // again.
  await goneAt(Date.now() - 3_600_000);
  await page.reload();
  const manifest = join(root, ".orvelline", "manifest.json");
  // Reading throws while the manifest doesn't exist, and the poll simply tries again. The comma
  // after the number keeps a longer one from matching.
  await expect
    .poll(async () => {
      const lastSavedMs = await page.evaluate(() => localStorage.getItem("orvelline.storage.lastSavedMs"));
      return readFileSync(manifest, "utf8").includes(`"createdAtMs":${lastSavedMs},`);
    })
    .toBe(true);
  expect(filesIn(root)).toEqual(files);

  const before = contentsOf(directory);
  // The old notebook still has this folder, but the new one has taken it over. It must say so and
  // leave every file as it is.
  await old.evaluate(() => orvelline.db.conversations.createConversation({ title: "Late" }));
  await banner(old, "another notebook’s copy").waitFor();
  expect(contentsOf(directory)).toEqual(before);

  // A cloud brings a copy that this notebook hasn't written, under its own mark.
  const own = readFileSync(manifest, "utf8");
  // Only the mark changes. The real manifest stays in own, to be put back further down.
  writeFileSync(manifest, own.replace('"copyId":"', '"copyId":"other-'));
  await write(page, "Not over that copy");
  await banner(page, "another notebook’s copy").waitFor();

  // An emptied notebook that picks its own earlier copy is offered it back.
  await goHome(page);
  await openStoragePanel(page);
  await press(page, "storage-disconnect");
  writeFileSync(manifest, own);
  // With the manifest back, everything equals the earlier snapshot, so neither the refused save
  // nor the disconnecting has touched a file.
  expect(contentsOf(directory)).toEqual(before);
  await page.evaluate(async () => {
    const { db } = orvelline;
    const conversationIds = (await db.conversations.listConversations()).map(({ id }) => id);
    // Deleting comes first and purging second, so that nothing is left in the Recycle Bin either.
    await db.deleteConversations({ conversationIds });
    await db.purgeConversations({ conversationIds });
  });
  await willPick(page, directory);
  await press(page, "storage-choose");
  // The 6 messages restored at first and "Back again" make 7. "Not over that copy" was never saved
  // here.
  await page.getByText("1 conversation and 7 messages will be restored.").waitFor();
  // Nor does it save over that copy once something new is written.
  await button(page, "Cancel").click();
  await page.evaluate(async () => {
    const { id: conversationId } = await orvelline.db.conversations.createConversation({});
    await orvelline.db.sendMessage({ conversationId, text: "Begun anew" });
  });
  await press(page, "storage-choose");
  await page.getByTestId("storage-message").getByText("another notebook’s copy").waitFor();
  expect(contentsOf(directory)).toEqual(before);
});

it("asks to reconnect after a restart, offers the copy of a lost database, and harms none by an incomplete restore", async () => {
  const { directory, root, newNotebook } = await start();
  const page = await toFolderScene(await newNotebook());
  await saveFromIntro(page, directory);
  await press(page, "intro-start");
  await row(page, FAMILY_TITLE).click();
  await field(page).waitFor();

  // As after a restart of the browser, which a headless one can't be asked about.
  await page.addInitScript(`if (!sessionStorage.granted) Object.assign(FileSystemHandle.prototype, {
    queryPermission: async () => sessionStorage.granted ?? "prompt",
    requestPermission: async () => (sessionStorage.granted = "granted"),
  })`);
  // Init scripts take effect with the next load. From here on the handles answer "prompt" until a
  // request for permission has left its mark in sessionStorage, which outlives a reload.
  await page.reload();
  // The permission can end a second time while the page lives.
  for (const text of ["After the restart", "Later that day"]) {
    // Taking the mark away ends the permission. In the first round there is none yet, and this
    // does nothing.
    await page.evaluate(() => sessionStorage.removeItem("granted"));
    await write(page, text);
    await button(page, "Reconnect").click();
    // Once the error is gone the save has succeeded, so the file can be read directly.
    await expect
      .poll(() => page.evaluate(() => localStorage.getItem("orvelline.storage.lastError")))
      .toBeNull();
    expect(readFileSync(join(root, ".orvelline", "state.json"), "utf8")).toContain(text);
  }

  // Kept for later, because the address on screen names a conversation that goes with the
  // database.
  const home = new URL("/", page.url()).href;
  await whenSaved(page);
  // Read once the folder is up to date, as the measure for what the restore has to bring back.
  const everything = await page.evaluate(readEverything);
  await storedFile(page, "orvelline.db", "");
  await page.goto(home);
  await banner(page, "Restore it before you write.").waitFor();
  await button(page, "Restore").click();
  await confirmRestore(page);
  expect(await page.evaluate(readEverything)).toEqual(everything);
  await row(page, FAMILY_TITLE).click();
  await write(page, "Back again");
  await whenSaved(page);
  // After a complete restore the folder stays connected, and new messages go on reaching it.
  expect(readFileSync(join(root, ".orvelline", "state.json"), "utf8")).toContain("Back again");

  await storedFile(page, "orvelline.db", "");
  // If no such file were found, the path would be the root itself, and rmSync refuses a directory
  // without the recursive option.
  rmSync(join(root, filesIn(root).find((path) => path.endsWith("avatar.png")) ?? ""));
  const before = contentsOf(directory);
  await page.goto(home);
  await banner(page, "Restore it before you write.").waitFor();
  await openStoragePanel(page);
  await press(page, "storage-choose");
  await page.getByText("missing from this copy: 1. The folder stays untouched").waitFor();
  await confirmRestore(page);
  await row(page, FAMILY_TITLE).click();
  await write(page, "Not for that folder");
  await goHome(page);
  await openStoragePanel(page);
  // An incomplete restore doesn't connect the folder. Otherwise the next save would replace the
  // copy with one that lacks the file.
  await page.getByTestId("storage-local").getByText("Not connected").waitFor();
  // Picks the inner folder this time instead of its parent. The copy has to be recognised there as
  // well.
  await willPick(page, root);
  await press(page, "storage-choose");
  await page.getByTestId("storage-message").getByText("another notebook’s copy").waitFor();
  expect(contentsOf(directory)).toEqual(before);
});

async function downloadZip(page: Page): Promise<Buffer> {
  // The wait for the download begins together with the press, so that a quick one isn't missed.
  // Its path is only given once the file is complete.
  const [download] = await Promise.all([page.waitForEvent("download"), press(page, "storage-save-now")]);
  await page.getByText("The download was started.").waitFor();
  return readFileSync(await download.path());
}

/** As in an app on an iPhone's Home Screen, once writing the zip has outlasted the press. */
async function shareZip(page: Page): Promise<Buffer> {
  // The handle keeps the page's own array within reach, so the files shared later can be read from
  // it. push returns the new length: the first call gets 1 and fails like a closed share sheet,
  // the second succeeds.
  const shared = await page.evaluateHandle(() => {
    const files: File[] = [];
    async function share(data: { files: [File] }) {
      if (files.push(data.files[0]) === 1) throw new DOMException("closed", "AbortError");
    }
    const values = { standalone: true, userActivation: { isActive: false }, canShare: () => true, share };
    // Properties set on navigator itself hide the read-only ones of its prototype.
    for (const [name, value] of Object.entries(values)) Object.defineProperty(navigator, name, { value });
    return files;
  });
  // The first round is given up and must report that nothing was saved. The second goes through,
  // so the file that counts is the second in the array.
  for (const [secondPress, outcome] of [
    ["Share", "Nothing was saved"],
    ["Save now", "The zip file was shared."],
  ] as const) {
    await press(page, "storage-save-now");
    await button(page, "Share").waitFor();
    await button(page, secondPress).click();
    await page.getByText(outcome).waitFor();
  }
  // Only serializable values leave the page, so the bytes travel as a list of numbers.
  return Buffer.from(
    await shared.evaluate(async (files) => [...new Uint8Array((await files[1]?.arrayBuffer()) ?? [])]),
  );
}

it.each([
  { how: "downloaded", saveZip: downloadZip, inAddedApp: true },
  { how: "shared", saveZip: shareZip, inAddedApp: false },
])(
  "carries everything in a $how zip where the browser has no folder picker (into an iPhone's new app: $inAddedApp)",
  async ({ saveZip, inAddedApp }) => {
    const { device, newNotebook } = await start();
    await device.context.addInitScript("window.showDirectoryPicker = undefined");
    const old = await newNotebook();
    await skipToHome(old);
    await old.evaluate(writeEverything, FAMILY_TITLE);
    await openStoragePanel(old);
    const zip = await saveZip(old);
    // The reload shows that the note about the last zip file is stored. It also drops what
    // shareZip put on navigator.
    await old.reload();
    await openStoragePanel(old);
    await old.getByTestId("storage-local").getByText("Last zip file:").waitFor();

    // Added after the old notebook's last load, so only the new one takes itself for an added app.
    if (inAddedApp)
      await device.context.addInitScript('Object.defineProperty(navigator, "standalone", { value: true })');
    const page = await newNotebook();
    if (!inAddedApp) await toFolderScene(page);
    // The added app offers the restore in its first scene, a browser tab only in the folder scene.
    const restore = inAddedApp ? "intro-restore-first" : "intro-restore";
    async function pick(buffer: Buffer) {
      const [chooser] = await Promise.all([page.waitForEvent("filechooser"), press(page, restore)]);
      await chooser.setFiles({ name: "copy.zip", mimeType: "application/zip", buffer });
    }
    // A zip ends with the record that leads to its contents, so without its last 50 bytes it can't
    // be read. The refusal must leave the notebook fit for a second try with the whole file.
    await pick(zip.subarray(0, -50));
    await page.getByText("Couldn’t restore. Nothing was changed.").waitFor();
    await button(page, "OK").click();
    await pick(zip);
    await confirmRestore(page);
    expect(await page.evaluate(readEverything)).toEqual(await old.evaluate(readEverything));
  },
);
