/*
 * Damages what the app has stored and checks what the next start makes of it. A notebook that
 * can't be opened must keep its bytes and be explained to the person, while preferences that can't
 * be read must give way without hiding the notes. The tests write through the app first, then
 * change the stored files or localStorage behind its back, and load a page again to see the
 * result.
 */
import type { Page } from "playwright-core";
import { describe, expect, it } from "vitest";
import { whenOpen } from "../../tools/device.ts";
import { startSite, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { button, firstNote, goHome, heading, row } from "../support/screens.ts";
import { closeAndRun, storedFile } from "../support/storedFiles.ts";
import { type, write } from "../support/writing.ts";

const NOTEBOOK = "orvelline.db";
/**
 * 16 characters repeated 1024 times make 16 KiB, encoded in Base64 because storedFile exchanges a
 * file's contents as text.
 */
const GARBAGE = btoa("Not a database. ".repeat(1024));

describe("a notebook that can't be opened is left as it is", () => {
  it("when a newer version wrote it", async () => {
    const { page, server } = await startWriting(startSite("instrumented"));
    await write(page, "From the future");
    await closeAndRun(page, NOTEBOOK, "INSERT INTO schema_migrations VALUES (1000, 0)");
    const before = await storedFile(page, NOTEBOOK);

    await page.goto(server.origin);
    await heading(page, "Update Orvelline to open your notes.").waitFor();
    expect(await page.getByRole("button").count()).toBe(0);
    // Comparing first and asserting the result keeps a failure from printing the whole file.
    expect((await storedFile(page, NOTEBOOK)) === before).toBe(true);
  });

  it("when it is no database, and so is the unsent text, until the file is sound again", async () => {
    const { page, server, path } = await startWriting(startSite("instrumented"));
    await write(page, "Before the damage");
    // The notebook is closed before the typing, so the text typed next can't reach it and must
    // come back from elsewhere.
    await closeAndRun(page, NOTEBOOK);
    await type(page, "Only in the journal");
    // Puts the garbage in place and returns what was there. The later call swaps them back the
    // same way, and its result shows that the failed starts left the garbage untouched.
    const sound = await storedFile(page, NOTEBOOK, GARBAGE);

    await page.goto(server.origin + path);
    const failure = heading(page, "Your notebook’s file is damaged");
    // The second failure has the same heading as the first, so the test holds on to the first
    // element and waits for it to go. Otherwise the old heading would pass for the new one.
    const first = await failure.elementHandle();
    await button(page, "Try again").click();
    await first?.waitForElementState("hidden");
    await failure.waitFor();
    expect((await storedFile(page, NOTEBOOK, sound)) === GARBAGE).toBe(true);

    await page.goto(server.origin + path);
    await expectConversation(page, ["Before the damage"], "Only in the journal");
  });
});

describe("preferences", () => {
  const KEY = "orvelline.test.value";
  const read = async (page: Page) =>
    (await whenOpen(page)).evaluate((key) => orvelline.Storage.getItemSync(key), KEY);

  it("survive a renderer killed in the task of the write, and the loss of localStorage", async () => {
    const app = await startSite("instrumented");
    let page = await whenOpen(await app.open());
    // Listening starts before the write, so the message can't slip by.
    const written = page.waitForEvent("console", (message) => message.text() === "written");
    page
      .evaluate((key) => {
        orvelline.Storage.setItemSync(key, "killed");
        console.log("written");
        // The task never ends, so nothing that the page postponed can run before the kill. For the
        // same reason evaluate isn't awaited, and its failure at the kill is swallowed.
        for (;;);
      }, KEY)
      .catch(() => {});
    await written;
    await app.device.killRenderers();
    page = await app.open();
    expect(await read(page)).toBe("killed");

    await page.evaluate(async (key) => {
      const copies = () => localStorage.getItem("orvelline.copies");
      // Read before the write, so that the loop can't miss the change. Once the copy is in the
      // file, localStorage can be emptied and the value must come from there.
      const before = copies();
      orvelline.Storage.setItemSync(key, "from the file");
      while (copies() === before) await new Promise((resolve) => setTimeout(resolve, 50));
      // The worker has written the copy when it answers the next call.
      await orvelline.db.conversationList.listConversations();
      localStorage.clear();
    }, KEY);
    await page.reload();
    expect(await read(page)).toBe("from the file");
  });

  it("that can't be read give way to the defaults, and never stand between a person and the notes", async () => {
    const { page, server, path } = await startWriting();
    const errors: Error[] = [];
    page.on("pageerror", (error) => errors.push(error));
    await write(page, "Still mine");
    await storedFile(page, "orvelline-storage.db", GARBAGE);

    const id = path.split("/").at(-1);
    const keys = [
      ...["theme", "font", "textSize", "controlStyle", "language"].map((name) => `preferences.${name}`),
      ...["chat.geometry", "background.veil", "journal.draft"].map((name) => `${name}.${id}`),
      ...["onboarding.done", "guide", "newConversation.draft"],
    ].map((key) => `orvelline.${key}`);
    // The damages add up from round to round. The last one must stay last, because its init script
    // runs in each later page and can't be undone.
    const damages = [
      () => page.evaluate(() => localStorage.clear()),
      () =>
        page.evaluate((keys) => {
          // The text parses as JSON, but its fields have the wrong types, so catching parse errors
          // alone wouldn't be enough.
          for (const key of keys)
            localStorage.setItem(key, '{"format":1,"focusDrafts":[null],"title":7,"dock":"x"}');
        }, keys),
      () =>
        page.addInitScript(() => {
          Storage.prototype.getItem = () => {
            throw new DOMException("The storage is damaged.", "UnknownError");
          };
        }),
    ];
    const messages = ["Still mine"];
    for (const damage of damages) {
      await damage();
      await page.goto(server.origin);
      // The list shows a conversation by its latest message: the first round looks for "Still
      // mine" and adds "Note 1", which the second round looks for.
      await row(page, messages.at(-1) as string).click();
      messages.push(`Note ${messages.length}`);
      await write(page, messages.at(-1) as string);
      await expectConversation(page, messages);
      await goHome(page);
      await button(page, "New conversation").click();
      expect(await firstNote(page).inputValue()).toBe("");
      // Leaves for a page of the same origin that doesn't run the app, so the next damage reaches
      // localStorage with no app there to write over it.
      await page.goto(`${server.origin}/icons/icon.svg`);
    }
    expect(errors).toEqual([]);
  });
});
