/*
 * Drives a message and its replies through their menus by key presses, and reads what has the
 * focus from its `aria-label`. One helper presses a key until the focused name matches, and a
 * second builds on it to pick menu rows. The test is one long walk: each stretch starts from where
 * the last one left the focus, so its steps can't be reordered.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { startApp } from "./support/app.ts";
import { field, goThroughIntro, message, reply, write } from "./support/writing.ts";

/** The spoken name of whatever has the focus; empty once it is lost. */
const focusedName = (page: Page) =>
  page.evaluate(() => document.activeElement?.getAttribute("aria-label") ?? "");

/**
 * Looks before it presses, so a focus that is already right costs no key. After 20 presses it
 * gives up, and the expectation below fails with the name that had the focus instead.
 */
async function pressUntilFocused(page: Page, key: string, name: RegExp): Promise<void> {
  for (let presses = 0; presses < 20 && !name.test(await focusedName(page)); presses += 1) {
    await page.keyboard.press(key);
  }
  expect(await focusedName(page)).toMatch(name);
}

/** Opens the menu of the focused message and goes through its rows. */
async function choose(page: Page, ...rows: string[]): Promise<void> {
  await page.keyboard.press("Enter");
  for (const row of rows) {
    await page.getByRole("menuitem", { name: row, exact: true }).waitFor();
    // Anchored at both ends, so a longer label that merely contains the row's name doesn't match.
    await pressUntilFocused(page, "ArrowDown", new RegExp(`^${row}$`));
    await page.keyboard.press("Enter");
  }
}

it("carries out and undoes a message's actions by keyboard alone, and never loses the focus", async () => {
  const page = await (await startApp({ permissions: ["clipboard-read", "clipboard-write"] })).open();
  const focusIsOn = (name: RegExp) => expect.poll(() => focusedName(page)).toMatch(name);
  await goThroughIntro(page);
  await write(page, "Paint the shed");
  await reply(page, "Paint the", "Green");
  await reply(page, "Paint the", "Or red");

  await field(page).focus();
  await pressUntilFocused(page, "Shift+Tab", /^Paint the shed/);
  await choose(page, "Select text");
  await focusIsOn(/^Select text$/);
  await page.keyboard.press("Shift+End");
  // The whole text is selected: 5 + 1 + 3 + 1 + 4 characters.
  await page.getByText("14 characters selected").waitFor();
  await pressUntilFocused(page, "Tab", /^Copy$/);
  await page.keyboard.press("Enter");
  await focusIsOn(/^Copied$/);
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe("Paint the shed");
  await page.keyboard.press("Escape");
  await focusIsOn(/^Paint the shed/);

  await pressUntilFocused(page, "Tab", /^2 replies/);
  await page.keyboard.press("Enter");
  await focusIsOn(/^Replies · 2 replies$/);
  // Reply 2 is "Or red". Once it is deleted, "Green" remains as reply 1 of 1, and its text is what
  // the undo below puts back into the field.
  await pressUntilFocused(page, "ArrowUp", /^Reply 2 of 2/);
  await choose(page, "Delete");
  await pressUntilFocused(page, "Tab", /^Delete$/);
  await page.keyboard.press("Enter");
  await focusIsOn(/^Reply 1 of 1/);
  await page.keyboard.press("Escape");
  await focusIsOn(/^1 reply/);

  await page.keyboard.press("Enter");
  await focusIsOn(/^Replies · 1 reply$/);
  await pressUntilFocused(page, "ArrowUp", /^Reply 1 of 1/);
  await choose(page, "Undo reply");
  await focusIsOn(/^Message$/);
  await expect.poll(() => field(page).textContent()).toBe("Green");
  await message(page, "Green").waitFor({ state: "detached" });
});
