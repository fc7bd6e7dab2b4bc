/*
 * Sends a message, brings the app into one of several states of writing, types without a break,
 * kills the browser and checks on a new page that the text is still there. The states come from
 * small steps with one signature, which the table at the end combines: one begins the writing, one
 * may move it elsewhere, and one leads back to it after the restart. Steps that choose an action
 * look for the message "Sent before", so the test has to send that first.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { attachFile, photoFile, sendAttachment } from "../../tools/sendAttachment.ts";
import { startWriting } from "../support/app.ts";
import { button, firstNote, goHome } from "../support/screens.ts";
import { chooseAction, field, write } from "../support/writing.ts";

type Step = (page: Page) => Promise<unknown>;

const stay: Step = async () => {};
const attachPhoto: Step = async (page) => {
  await attachFile(page, await photoFile(page, 20));
  // The test types through the page's keyboard, which writes to whatever has the focus, so the
  // step must end with the focus in the field.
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
const editSelectable: Step = async (page) => {
  await chooseAction(page, "Sent before", "Select text");
  await page.getByTestId("text-selection-edit").click();
};
/**
 * Merging takes a second message, so the step sends one before it starts from "Sent before";
 * ticking "Sent too" makes the count on the button 2.
 */
const editCombination: Step = async (page) => {
  await write(page, "Sent too");
  await chooseAction(page, "Sent before", "Organize", "Merge");
  await page.getByRole("checkbox", { name: /Sent too/ }).click();
  await button(page, "Combine 2").click();
  // By key, because the card covers the button until it has risen.
  await button(page, "Edit").press("Enter");
};
const answerPhoto: Step = async (page) => {
  await sendAttachment(page, await photoFile(page, 20), "Pictured");
  await page.getByTestId("media-tile").click();
  await page.getByTestId("viewer-reply").click();
};
/**
 * Two photos are sent, so several tiles match and a click without first() would fail as ambiguous.
 */
const captionPhoto: Step = async (page) => {
  for (const hue of [20, 90]) await attachFile(page, await photoFile(page, hue));
  await page.getByTestId("composer-send").click();
  await page.getByTestId("media-tile").first().click();
  await page.getByTestId("viewer-reply").waitFor();
  await page.getByTestId("viewer-more").click();
  await page.getByRole("menuitem", { name: "Edit caption" }).click();
};
/**
 * The answer begun in the viewer is looked for from the conversation, at the message that
 * answerPhoto sent with the text "Pictured".
 */
const openPhotoReply: Step = (page) => chooseAction(page, "Pictured", "Write", "Reply");
const expectPhoto: Step = (page) => page.getByTestId("tray-tile").waitFor();
const expectEdit: Step = (page) => button(page, "Save edit").waitFor();

/** What stands in the open fields and in the preview of a combination. */
const typedText = (page: Page) =>
  field(page)
    .or(firstNote(page))
    .or(page.getByTestId("merge-result-body"))
    .or(page.getByTestId("viewer-caption-field-input"))
    .evaluateAll((places) =>
      places.map((place) => (place as HTMLTextAreaElement).value ?? place.textContent).join(""),
    );

it.each<[place: string, begin: Step, goOn: Step, find: Step]>([
  ["a draft with a photo", attachPhoto, stay, expectPhoto],
  ["a reply", openReply, stay, openReply],
  ["an edit", openEdit, stay, expectEdit],
  ["an edit in the selection of text", editSelectable, stay, expectEdit],
  ["a combination", editCombination, stay, stay],
  ["a reply to a photo in the viewer", answerPhoto, stay, openPhotoReply],
  ["a photo's own caption", captionPhoto, stay, stay],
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
  // The loop presses 60 times 3 keys at 20 ms each, at least 3.6 seconds without a pause, so
  // storing that waits for a pause would have lost the text by now.
  await app.device.killBrowser();

  const page = await app.open(app.path);
  await find(page);
  // Asks for the beginning alone, since the last words before the kill may be missing. In the row
  // with the carried draft, "Begun" was typed before the reply opened and " on" after it, so
  // finding them together shows that the draft moved.
  await expect.poll(() => typedText(page)).toContain("Begun on");
});
