import type { Locator, Page } from "playwright-core";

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

/** From a conversation back to the home. */
export async function goHome(page: Page): Promise<void> {
  await button(page, "Back").click();
  await page.locator('[data-route^="conversation"]').waitFor({ state: "detached" });
}
