/*
 * Checks in a real browser that text in the composer outlives the ways a page can end, and that a
 * sent text doesn't return as a draft. `startWriting` starts an app with one empty conversation; a
 * test then types, may silence the page's workers, and hands app and page to an `Ending`. That
 * answers the page on which to go on, and the assertions read its field and message list. A page
 * that was closed or killed must not be used again, so tests continue with the one they were
 * given.
 */
import type { Page } from "playwright-core";
import { describe, expect, it } from "vitest";
import { whenOpen } from "../tools/device.ts";
import { type RunningApp, startApp } from "./support/app.ts";

const CONVERSATION_ID = "0b0e7c1e-5a0c-4c57-9d55-3f1f6f0a7d11";
const PATH = `/conversation/${CONVERSATION_ID}`;

/** The field, once it has read its draft. */
const field = (page: Page) => page.locator('[data-testid="composer-input"][aria-readonly="false"]');
const sendButton = (page: Page) => page.getByRole("button", { name: "Send message" });
const messages = (page: Page) => page.getByTestId("message-canvas");

async function expectSent(page: Page, ...texts: string[]) {
  // Polls until the list has exactly these texts in this order. An entry need only contain its
  // text, but one message too many fails.
  await expect
    .poll(() => messages(page).allTextContents())
    .toEqual(texts.map((text) => expect.stringContaining(text)));
}

/** An empty conversation with the caret in its field. */
async function startWriting() {
  const app = await startApp({ build: "instrumented" });
  const page = await whenOpen(await app.open("/settings"));
  // The function runs in the page, out of reach of this module's constants, so the id goes in as
  // an argument. The conversation is made from the settings, so that it exists before its own path
  // is opened.
  await page.evaluate(
    (id) => orvelline.db.conversations.createConversation({ id, title: "Notes" }),
    CONVERSATION_ID,
  );
  await page.goto(app.server.origin + PATH);
  await field(page).click();
  return { app, page };
}

/** From now on nothing reaches the database, as with a page that ends before its worker has had its turn. */
const cutOffDatabase = (page: Page) =>
  page.evaluate(() => {
    // Changed on the prototype, so workers that already run go silent too. The change is lost with
    // the page: a reload or a new tab posts again.
    Worker.prototype.postMessage = () => {};
  });

const journalHolds = (page: Page, text: string) =>
  page.waitForFunction((text) => Object.values(localStorage).some((record) => record.includes(text)), text);

type Ending = (app: RunningApp, page: Page) => Promise<Page>;

const reload: Ending = async (_, page) => {
  await page.reload();
  return page;
};
const closeTab: Ending = async (app, page) => {
  await page.close();
  return app.open(PATH);
};
const killRenderer: Ending = async (app) => {
  await app.device.killRenderers();
  return app.open(PATH);
};
/**
 * The first tab is left open here, unlike in the other endings that answer a new page.
 */
const takeOver: Ending = async (app) => {
  const other = await app.open(PATH);
  await other.getByRole("button", { name: "Use here" }).click();
  return other;
};

describe("a draft", () => {
  it.each([
    ["a reload", reload],
    ["closing the tab", closeTab],
    ["another tab taking over", takeOver],
  ])("survives %s right after its last key, with its formatting", async (_, end) => {
    const { app, page } = await startWriting();
    await page.keyboard.type("Half a\n");
    await page.keyboard.press("Control+b");
    await page.keyboard.type("thought");
    // Nothing is awaited between the last key and the ending, since a pause would give the app
    // time to store the draft at leisure.
    const next = await end(app, page);
    expect(await field(next).textContent()).toBe("Half a\nthought");
    const weight = await field(next)
      .getByText("thought")
      .evaluate((word) => getComputedStyle(word).fontWeight);
    // The computed weight is a string, "400" for normal and "700" for bold text, so a number above
    // 500 means that the formatting came back.
    expect(Number(weight)).toBeGreaterThan(500);
  });

  it("survives a closed tab whose last write never reached the database", async () => {
    const { app, page } = await startWriting();
    await cutOffDatabase(page);
    await page.keyboard.type("Last words");
    expect(await field(await closeTab(app, page)).textContent()).toBe("Last words");
  });

  it("survives a killed renderer, also when only the journal had it", async () => {
    const { app, page } = await startWriting();
    await page.keyboard.type("Stored");
    await expect
      .poll(() => page.evaluate((id) => orvelline.db.drafts.getDraft(id), CONVERSATION_ID))
      .toMatchObject({ text: "Stored" });
    const second = await killRenderer(app, page);
    await field(second).click();
    // The database is left with "Stored" alone. If only that came back, the note in localStorage
    // would have been ignored.
    await cutOffDatabase(second);
    await second.keyboard.type(" and noted");
    // A killed renderer gets no last chance to write, so the note must be there before the kill.
    await journalHolds(second, "Stored and noted");
    expect(await field(await killRenderer(app, second)).textContent()).toBe("Stored and noted");
  });
});

describe("a sent text", () => {
  it.each([
    ["a reload", reload],
    ["a killed renderer", killRenderer],
    ["another tab taking over", takeOver],
  ])("doesn't come back as a draft after %s", async (_, end) => {
    const { app, page } = await startWriting();
    await page.keyboard.type("Said once");
    // Without a note from before the send there would be nothing that could come back, and the
    // test would prove little.
    await journalHolds(page, "Said once");
    await sendButton(page).click();
    await expectSent(page, "Said once");
    const next = await end(app, page);
    await expectSent(next, "Said once");
    expect(await field(next).textContent()).toBe("");
  });

  it("stays a draft when the page dies before its send has reached the database", async () => {
    const { app, page } = await startWriting();
    await page.keyboard.type("Not yet said");
    await cutOffDatabase(page);
    await sendButton(page).click();
    const next = await killRenderer(app, page);
    expect(await field(next).textContent()).toBe("Not yet said");
    // With no texts the list has to be empty: the text is a draft and not a message as well.
    await expectSent(next);
  });

  it("is one clean text when it is sent in the middle of a Japanese composition", async () => {
    const { app, page } = await startWriting();
    const inputMethod = await app.device.context.newCDPSession(page);
    const compose = async (...steps: string[]) => {
      for (const text of steps) {
        // Each call replaces the composition before it, so the four steps below leave only 日本.
        // Equal start and end put the caret behind the text with nothing selected.
        await inputMethod.send("Input.imeSetComposition", {
          text,
          selectionStart: text.length,
          selectionEnd: text.length,
        });
      }
    };
    await compose("に", "にほ", "にほん", "日本");
    await inputMethod.send("Input.insertText", { text: "日本" });
    // 日本 is committed by now, while 語 is still being composed when Send is clicked. The message
    // has to join both.
    await compose("ご", "語");
    await sendButton(page).click();
    await expect.poll(() => field(page).textContent()).toBe("");

    await compose("つ", "つぎ");
    await page.reload();
    expect(await field(page).textContent()).toBe("つぎ");
    await expectSent(page, "日本語");
    // Counts elements whose whole text is 日本語, so a second copy or leftover letters would change
    // the number.
    expect(await page.getByText("日本語", { exact: true }).count()).toBe(1);
  });
});
