import { readFile } from "node:fs/promises";
import type { Locator, Page } from "playwright-core";
import { field, message, send } from "./writing.ts";

export const button = (page: Page, name: string): Locator => page.getByRole("button", { name, exact: true });
export const heading = (page: Page, name: string): Locator =>
  page.getByRole("heading", { name, exact: true });

/** The screen of that route, while it is the top one. */
export const screen = (page: Page, route: string): Locator =>
  page.locator(`[data-route="${route}"][data-place="top"]`);

/** The row of the home's list that holds this text. */
export const row = (page: Page, text: string): Locator =>
  screen(page, "index").getByTestId("home-conversation-list").getByText(text, { exact: true });

/** The note's field in the sheet of a new conversation. */
export const firstNote = (page: Page): Locator => page.getByRole("textbox", { name: "First note" });

/** The words of a banner, which are also announced beside it. */
export const banner = (page: Page, text: string): Locator =>
  page.getByTestId("undo-feedback").getByText(text);

/** From a conversation back to the home. */
export async function goHome(page: Page): Promise<void> {
  await button(page, "Back").click();
  await page.locator('[data-route^="conversation"]').waitFor({ state: "detached" });
}

/**
 * Reloads once the history has followed the last layer that was closed: a reload that meets its way back gets no
 * answer from Chromium.
 */
export async function reloadAtRest(page: Page): Promise<void> {
  await page.waitForFunction(() => !history.state?.orvelline.guard);
  await page.reload();
}

export async function press(page: Page, ...testIDs: string[]): Promise<void> {
  for (const testID of testIDs) await page.getByTestId(testID).click();
}

/** Opens the photo that waits in the tray and turns it. The editor stays open. */
export const turnPhoto = (page: Page): Promise<void> =>
  press(page, "tray-tile", "media-editor-crop-toggle", "media-editor-rotate", "media-editor-crop-apply");

/** Opens the menu of a row of the home, and chooses this entry. */
export async function chooseForRow(page: Page, text: string, entry: string): Promise<void> {
  await row(page, text).click({ button: "right" });
  await page.getByRole("menuitem", { name: entry, exact: true }).click();
}

/** From the home and back to it. */
export async function writeConversation(
  page: Page,
  title: string,
  first: string,
  ...more: string[]
): Promise<void> {
  await button(page, "New conversation").click();
  await firstNote(page).fill(first);
  await page.getByLabel("Conversation title").fill(title);
  await button(page, "Create conversation").click();
  await message(page, first).waitFor();
  for (const text of more) {
    await field(page).fill(text);
    await send(page);
  }
  await goHome(page);
}

/** In the panel of the export formats. */
export async function exportAs(page: Page, format: string) {
  const [download] = await Promise.all([page.waitForEvent("download"), button(page, format).click()]);
  return { name: download.suggestedFilename(), content: await readFile(await download.path(), "utf8") };
}
