/*
 * Writes, formats, edits and duplicates as a person would, by keyboard and buttons, and checks
 * that no word is lost or altered. The first test runs a whole sitting in two window sizes and
 * compares everything after a reload. The others disturb the text from outside, by a simulated
 * page translator and by typing on during a duplication. Field contents are polled after a load,
 * since drafts are restored a while after the page appears.
 */
import type { Locator } from "playwright-core";
import { expect, it } from "vitest";
import { PHONE } from "../../tools/chromium.ts";
import { startApp, startWriting } from "../support/app.ts";
import { button, goHome, screen } from "../support/screens.ts";
import {
  carryOn,
  chooseAction,
  edit,
  field,
  goThroughIntro,
  message,
  reply,
  type,
  write,
} from "../support/writing.ts";

/**
 * Runs in the page and returns the computed value as a string, so a font weight has to be
 * converted before it is compared.
 */
function styleOf(text: Locator, property: string): Promise<string> {
  return text.evaluate((element, name) => getComputedStyle(element).getPropertyValue(name), property);
}

const WINDOWS = [PHONE, { width: 1280, height: 800 }];

it.each(WINDOWS)(
  "keeps every word of a first sitting over a reload, at $width × $height",
  async (viewport) => {
    const page = await (await startApp({ viewport })).open();
    // Collects uncaught exceptions and console errors from before the intro to the end, across the
    // reload; the list must still be empty in the last line.
    const errors: unknown[] = [];
    page.on("pageerror", (error) => errors.push(error));
    page.on("console", (entry) => entry.type() === "error" && errors.push(entry.text()));
    await goThroughIntro(page);

    await type(page, "Pack the ");
    // Turns bold on for what is typed next, so only "passport" gets it.
    await page.keyboard.press("ControlOrMeta+b");
    await write(page, "passport");
    await write(page, "Book the _night_ train");
    await type(page, "Call Ana");
    // Selects the last word, "Ana", backwards from the caret and underlines it.
    for (const key of ["Shift+ControlOrMeta+ArrowLeft", "ControlOrMeta+u"]) await page.keyboard.press(key);
    await page.keyboard.press("ControlOrMeta+Enter");
    await page.getByTestId("composer-placeholder").waitFor();

    await reply(page, "Book the", "Only on Fridays");
    await carryOn(page, "Call", "and ask about the keys");
    await edit(page, "Pack the", " today");
    await write(page, "A mistake");
    await chooseAction(page, "A mistake", "Delete");
    await button(page, "Delete").click();
    await message(page, "A mistake").waitFor({ state: "detached" });
    // The draft breaks off in the middle of a word and the reload follows at once, so it must be
    // kept without being sent.
    await type(page, "One more thi");
    await page.reload();

    await expect.poll(() => field(page).textContent()).toBe("One more thi");
    const first = message(page, "Pack the passport today");
    expect(Number(await styleOf(first.getByText("passport").last(), "font-weight"))).toBeGreaterThan(500);
    expect(await message(page, "A mistake").count()).toBe(0);
    const second = message(page, "Book the night train");
    expect(await styleOf(second.getByText("night", { exact: true }), "font-style")).toBe("italic");

    await page.getByRole("button", { name: /1 reply/ }).click();
    await message(page, "Only on Fridays").waitFor();
    await page.keyboard.press("Escape");

    await page.getByText("and ask about the keys").click();
    const third = page.getByTestId("continue-focus").getByText("Ana", { exact: true });
    expect(await styleOf(third, "text-decoration-line")).toBe("underline");
    await page.keyboard.press("Escape");

    // Nothing lies beneath the first conversation, and still Back leads home.
    await goHome(page);
    await screen(page, "index").getByText("One more thi").waitFor();
    expect(errors).toEqual([]);
  },
);

it("a browser that translates every page leaves an edit in the owner's words", async () => {
  const { page } = await startWriting();
  await write(page, "Hola");
  await chooseAction(page, "Hola", "Write", "Edit");
  await page.getByTestId("edit-message-bubble").waitFor();
  await page.evaluate(() => {
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const { currentNode: text } = texts;
      // The property is false wherever translation is switched off, also by an ancestor. An edit
      // field without that would turn into "Hello" and be saved so.
      if (text.parentElement?.translate) text.nodeValue = "Hello";
    }
  });
  await write(page, " amigo");
  await message(page, "Hola amigo").waitFor();
});

it("what is typed while a conversation is duplicated is torn between neither", async () => {
  const { page, path } = await startWriting();
  await write(page, "Book the train");
  await type(page, "Half a ");
  await button(page, "Conversation options").click();
  await page.getByRole("menuitem", { name: "Duplicate", exact: true }).click();
  await button(page, "Duplicate").click();
  let typed = "";
  for (const letter of "the quick brown fox jumps over the lazy dog") {
    await page.keyboard.type(letter);
    typed += letter;
  }
  await page.waitForURL((url) => url.pathname !== path);
  // Letters typed before the change of page may be missing from the copy, but those it has must be
  // an unbroken end of the sentence: "lazy dog" passes, "lzy dog" doesn't.
  expect(typed.endsWith((await field(page).textContent()) ?? "")).toBe(true);
  await page.goto(new URL(path, page.url()).href);
  // The original keeps its draft as it was, without a single letter of the sentence.
  await expect.poll(() => field(page).textContent()).toBe("Half a ");
});
