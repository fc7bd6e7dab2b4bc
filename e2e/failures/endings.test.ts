/*
 * Ends a page in five ways while a text is typed, sent or edited, and checks that the next page
 * has it once, as a draft, an open edit or a message. An `Ending` takes the app and the current
 * page and answers the page to go on with, so tests that chain endings pass that page on.
 * `holdCommands` comes before work that is to be caught halfway, and `commitWithoutAnswer` wraps a
 * send that has to count although its page ends. `expectConversation` then compares the messages
 * and the draft.
 */
import type { Page } from "playwright-core";
import { describe, expect, it } from "vitest";
import { type Sitting, startApp, startWriting } from "../support/app.ts";
import { commitWithoutAnswer, dataWorkerOf, holdCommands } from "../support/dataWorker.ts";
import { expectConversation, whenNoted } from "../support/expectations.ts";
import { button, heading, press } from "../support/screens.ts";
import { chooseAction, field, send, type, write } from "../support/writing.ts";

/** Ends the page, and answers the one in which the person goes on. */
type Ending = (app: Sitting, page: Page) => Promise<Page>;

const reload: Ending = async (_, page) => {
  await page.reload();
  return page;
};
const closeTab: Ending = async (app, page) => {
  await page.close();
  return app.open(app.path);
};
const killRenderer: Ending = async (app) => {
  await app.device.killRenderers();
  return app.open(app.path);
};
const takeOver: Ending = async (app, page) => {
  const other = await app.open(app.path);
  await button(other, "Use here").click();
  // Waits until the first tab has given way, so the takeover is complete on both sides when the
  // caller goes on.
  await heading(page, "Orvelline is open elsewhere").waitFor();
  return other;
};
const killWorker: Ending = async (_, page) => {
  // The timer lets `evaluate` return before the worker closes; closing at once could cut off its
  // answer. `void` keeps the timer's id out of the result.
  await dataWorkerOf(page).evaluate(() => void setTimeout(() => self.close()));
  await heading(page, "Orvelline stopped unexpectedly").waitFor();
  await button(page, "Start again").click();
  return page;
};

const pressSend = (page: Page) => page.getByTestId("composer-send").click();

describe("a text that is being typed", () => {
  it("survives every ending that gives notice, right after its last key and with its formatting", async () => {
    const app = await startWriting();
    let { page } = app;
    let text = "Half a\nthought";
    await type(page, "Half a\n");
    await page.keyboard.press("ControlOrMeta+b");
    await page.keyboard.type("thought");
    // The endings work on one growing draft, so each has to carry over what the earlier ones kept.
    // `killRenderer` is left to the next test, as it gives no notice.
    for (const end of [reload, closeTab, killWorker, takeOver]) {
      await holdCommands(page);
      // An arrow function takes the name of its constant, so the text ends as "Half a\nthought
      // reload closeTab killWorker takeOver", and a failure shows which word was lost.
      await type(page, ` ${end.name}`);
      text += ` ${end.name}`;
      page = await end(app, page);
      await expectConversation(page, [], text);
    }
    const bold = field(page).getByText("thought");
    expect(Number(await bold.evaluate((word) => getComputedStyle(word).fontWeight))).toBeGreaterThan(500);
  });

  it("survives a killed renderer, also when the database has never seen it", async () => {
    const app = await startWriting();
    await write(app.page, "Sent before");
    await holdCommands(app.page);
    await type(app.page, "Typed before the crash");
    // Waits for the last words, since a note from an earlier moment of the typing wouldn't have
    // them. The kill leaves no time for another.
    await whenNoted(app.page, "the crash");
    await expectConversation(await killRenderer(app, app.page), ["Sent before"], "Typed before the crash");
  });
});

it('"Start again" starts the app also when it is pressed at once and the server takes its time', async () => {
  const { page, path } = await startWriting();
  await type(page, "Half a thought");
  // Holds back the next load of the page by 1.5 seconds, so the old page stays for a while after
  // the button was pressed.
  await page.route(`**${path}`, (route) => setTimeout(() => void route.continue(), 1500));
  // Presses from within the page as soon as the button is added, sooner than a call from the test
  // could. It has to be watching before the worker dies.
  await page.evaluate(() => {
    new MutationObserver((_, observer) => {
      const startAgain = document.querySelector<HTMLElement>("[data-testid=recovery-surface] button");
      // Disconnected before the click, or changes that the click makes could press the button
      // again.
      if (startAgain) observer.disconnect();
      startAgain?.click();
    }).observe(document, { subtree: true, childList: true });
  });
  await dataWorkerOf(page).evaluate(() => void setTimeout(() => self.close()));
  await expectConversation(page, [], "Half a thought");
});

describe("a text that is being sent", () => {
  it.each([
    { ending: "the renderer is killed", end: killRenderer },
    { ending: "the worker dies", end: killWorker },
  ])("is either a draft or a message when $ending, never both", async ({ end }) => {
    const app = await startWriting();
    await type(app.page, "Said once");
    await holdCommands(app.page);
    await pressSend(app.page);
    const page = await end(app, app.page);
    // Nothing was committed, so the list is empty and the text is back in the field, ready for the
    // second half of the test.
    await expectConversation(page, [], "Said once");

    // The press is passed as a function, so the helper decides when it happens. This time the text
    // has to be a message on the next page.
    await commitWithoutAnswer(page, () => pressSend(page));
    await expectConversation(await end(app, page), ["Said once"]);
  });

  it("arrives once when another tab takes over, whether the database is slow or its answer is lost", async () => {
    const app = await startWriting();
    await type(app.page, "Slow");
    await holdCommands(app.page);
    await pressSend(app.page);
    const page = await takeOver(app, app.page);
    // Unlike after a kill, the held send is expected to arrive, since the first tab lives on to
    // hand over its work.
    await expectConversation(page, ["Slow"]);

    await type(page, "Unanswered");
    await commitWithoutAnswer(page, () => pressSend(page));
    await expectConversation(await takeOver(app, page), ["Slow", "Unanswered"]);
  });

  it("is one clean text when it is sent in the middle of a Japanese composition", async () => {
    const { device, page } = await startWriting();
    const inputMethod = await device.context.newCDPSession(page);
    const compose = async (...steps: string[]) => {
      for (const text of steps) {
        await inputMethod.send("Input.imeSetComposition", {
          text,
          selectionStart: text.length,
          selectionEnd: text.length,
        });
      }
    };
    // The raw input commands below don't wait for an element as locators do, so the conversation
    // must be ready first.
    await expectConversation(page, []);
    await compose("に", "にほ", "にほん", "日本");
    await inputMethod.send("Input.insertText", { text: "日本" });
    // Left open on purpose: 日本 is committed, 語 is not, and the message must still be 日本語.
    await compose("ご", "語");
    await send(page);

    await compose("つ", "つぎ");
    await page.reload();
    await expectConversation(page, ["日本語"], "つぎ");
    expect(await page.getByText("日本語", { exact: true }).count()).toBe(1);
  });
});

it("an edit is either still open or saved when the renderer is killed, and the draft beneath it stays", async () => {
  const app = await startWriting();
  await write(app.page, "Buy milk");
  await type(app.page, "Another thought");
  await chooseAction(app.page, "Buy milk", "Write", "Edit");
  // Typed any sooner, " and eggs" could end up in the draft instead of the edit.
  await app.page.getByTestId("edit-message-bubble").waitFor();
  await type(app.page, " and eggs");
  await holdCommands(app.page);
  await pressSend(app.page);
  const page = await killRenderer(app, app.page);
  // The save was held, so the edit must be open again, with the words that were added.
  await button(page, "Save edit").waitFor();
  expect(await field(page).textContent()).toBe("Buy milk and eggs");

  await commitWithoutAnswer(page, () => pressSend(page));
  // Once the save counts, the edit is closed and the draft from before it is back in the field.
  await expectConversation(await killRenderer(app, page), ["Buy milk and eggs"], "Another thought");
});

it('an edit in "Select text" that went on after a save is there again when the renderer is killed in the next one', async () => {
  const app = await startWriting();
  const { page } = app;
  await write(page, "Buy milk");
  await chooseAction(page, "Buy milk", "Select text");
  await page.getByTestId("text-selection-edit").click();
  await page.keyboard.type(" and eggs");
  const save = page.getByTestId("text-selection-save");
  // Both steps run in one task of the page, so ", flour" is typed before an answer to the save can
  // be handled. A click by script leaves the focus where it was, which `insertText` needs.
  await save.evaluate((button: HTMLElement) => {
    button.click();
    document.execCommand("insertText", false, ", flour");
  });
  await page.getByTestId("message-canvas").filter({ hasText: "Buy milk and eggs" }).waitFor();
  // The first save has to be over, so that the kill falls into the second.
  await expect.poll(() => save.isEnabled()).toBe(true);

  await holdCommands(page);
  await save.click();
  await page.keyboard.type(", salt");
  await whenNoted(page, "salt");
  const next = await killRenderer(app, page);
  await button(next, "Save edit").waitFor();
  // ", flour" was part of the held save and ", salt" came after it. Neither may be missing.
  expect(await field(next).textContent()).toBe("Buy milk and eggs, flour, salt");
});

it("scanned pages wait for their import when the page ends, and neither an import nor Discard brings any back", async () => {
  // The promise to keep data, as an installed app has it. Playwright's `permissions` would refuse it.
  const allowed = { durable_storage: 1, media_stream_camera: 1 };
  const preferences = { profile: { default_content_setting_values: allowed } };
  const app = await startWriting(startApp({ preferences, args: ["--use-fake-device-for-media-stream"] }));
  let { page } = app;
  const openScanner = () => press(page, "composer-tools-trigger", "composer-tools-tool-scan");
  const addPage = () => page.getByTestId("scan-shutter").click();
  // Waits until localStorage lists no scanned page. A kill before that could leave pages that the
  // scanner would offer again.
  const whenNoneListed = () =>
    page.waitForFunction(() => !Object.keys(localStorage).some((key) => key.startsWith("composer-scan:")));
  await openScanner();
  for (const number of [1, 2]) {
    await addPage();
    // Each page is noted before the next step, as the first ending is a kill that saves nothing
    // more.
    await whenNoted(page, `Scan ${number}.jpg`);
  }
  for (const end of [killRenderer, takeOver]) {
    page = await end(app, page);
    await openScanner();
    // The number on the button counts the waiting pages, so both came through the ending.
    await button(page, "Import 2").waitFor();
  }
  await button(page, "Import 2").click();
  // `nth` counts from zero, so this waits for the second tile.
  await page.getByTestId("tray-tile").nth(1).waitFor();
  await whenNoneListed();
  page = await killRenderer(app, page);
  await openScanner();
  // The scanner starts empty while the draft keeps its two tiles: the pages have moved and were
  // not copied.
  await button(page, "Import 0").waitFor();
  await expect.poll(() => page.getByTestId("tray-tile").count()).toBe(2);

  await addPage();
  // The numbers begin at 1 again, as no page is waiting.
  await whenNoted(page, "Scan 1.jpg");
  await press(page, "scan-back");
  await button(page, "Discard").click();
  await whenNoneListed();
  page = await killRenderer(app, page);
  await openScanner();
  await button(page, "Import 0").waitFor();
});
