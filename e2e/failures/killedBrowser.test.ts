import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { attachFile, photoFile } from "../../tools/sendAttachment.ts";
import { startWriting } from "../support/app.ts";
import { button, firstNote, goHome } from "../support/screens.ts";
import { chooseAction, field, write } from "../support/writing.ts";

type Step = (page: Page) => Promise<unknown>;

const stay: Step = async () => {};
const attachPhoto: Step = async (page) => {
  await attachFile(page, await photoFile(page, 20));
  await field(page).click();
};
const openReply: Step = async (page) => {
  await chooseAction(page, "Sent before", "Write", "Reply");
  await page.getByTestId("relation-focus-list").waitFor();
};
const openEdit: Step = async (page) => {
  await chooseAction(page, "Sent before", "Write", "Edit");
  await page.getByTestId("edit-message-bubble").waitFor();
};
const openSheet: Step = async (page) => {
  await goHome(page);
  await button(page, "New conversation").click();
  await firstNote(page).click();
};
const expectPhoto: Step = (page) => page.getByTestId("tray-tile").waitFor();
const expectEdit: Step = (page) => button(page, "Save edit").waitFor();

/** What stands in the field that was opened last. */
const typedText = (page: Page) =>
  field(page)
    .or(firstNote(page))
    .last()
    .evaluate((element) => (element as HTMLTextAreaElement).value ?? element.textContent);

it.each<[place: string, begin: Step, goOn: Step, find: Step]>([
  ["a draft with a photo", attachPhoto, stay, expectPhoto],
  ["a reply", openReply, stay, openReply],
  ["an edit", openEdit, stay, expectEdit],
  ["the sheet of a new conversation", openSheet, stay, openSheet],
  ["a draft that was carried into a reply", stay, openReply, stay],
])("%s outlives a killed browser, although nobody paused", async (_, begin, goOn, find) => {
  const app = await startWriting();
  await write(app.page, "Sent before");
  await begin(app.page);
  await app.page.keyboard.type("Begun");
  await goOn(app.page);
  // Longer than anything may take to reach the disk, and shorter than the browser's own storage takes.
  for (let words = 0; words < 60; words++) await app.page.keyboard.type(" on", { delay: 20 });
  await app.device.killBrowser();

  const page = await app.open(app.path);
  await find(page);
  await expect.poll(() => typedText(page)).toContain("Begun on");
});
