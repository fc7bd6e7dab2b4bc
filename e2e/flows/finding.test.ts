import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { startWriting } from "../support/app.ts";
import { whenNoted } from "../support/expectations.ts";
import { button, firstNote, goHome, row, writeConversation } from "../support/screens.ts";
import { field, message, write } from "../support/writing.ts";

const hits = (page: Page) => page.getByTestId("search-result");

async function startAtHome() {
  const app = await startWriting();
  await write(app.page, "The first thought");
  await goHome(app.page);
  return app;
}

/** Searches in the home's bar, and answers the conversations of the hits once there are so many. */
async function find(page: Page, word: string, count: number): Promise<string[]> {
  await page.getByTestId("home-search-input").fill("");
  await page.getByTestId("home-search-input").fill(word);
  await expect.poll(() => hits(page).count()).toBe(count);
  const labels = await hits(page).evaluateAll((found) => found.map((hit) => hit.ariaLabel ?? ""));
  return labels.map((label) => label.split(":")[0] ?? "").sort();
}

/** The highlight fades, so the page itself keeps watch. The answer waits for the text of the marked message. */
async function watchForHighlight(page: Page) {
  const watch = await page.evaluateHandle(() => ({
    text: new Promise<string | undefined>((resolve) => {
      new MutationObserver(() => {
        const highlight = document.querySelector('[data-testid="message-target-highlight"]');
        if (highlight) resolve(highlight.closest('[data-testid="message-canvas"]')?.textContent);
      }).observe(document, { subtree: true, childList: true });
    }),
  }));
  return () => watch.evaluate(({ text }) => text);
}

it("finds a word with and without its accents, also after a stay in the Recycle Bin", async () => {
  const { page } = await startAtHome();
  // Tall enough to push the first note out of the window.
  const errands = [1, 2, 3, 4, 5].map((day) => `Day ${day}${"\nAn errand".repeat(7)}`);
  await writeConversation(page, "Lisbon", "Meet at the café by the river", ...errands);
  await writeConversation(page, "Work", "Send the estimate", "The cafe downstairs has closed");
  await writeConversation(page, "Garden", "Sow the dill");

  const both = ["Message in Lisbon", "Message in Work"];
  expect(await find(page, "cafe", 2)).toEqual(both);
  expect(await find(page, "CAFÉ", 2)).toEqual(both);

  const target = message(page, "Meet at the café");
  const highlighted = await watchForHighlight(page);
  await hits(page).filter({ hasText: "river" }).click();
  expect(await highlighted()).toContain("Meet at the café");
  const top = async () => (await target.boundingBox())?.y ?? -1;
  await expect.poll(top).toBeGreaterThan(0);
  expect(await top()).toBeLessThan((await field(page).boundingBox())?.y ?? 0);
  await goHome(page);
  expect(await button(page, "Close Home entry").count()).toBe(0);

  await row(page, "Lisbon").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).click();
  await button(page, "Move to Recycle Bin").click();
  await row(page, "Lisbon").waitFor({ state: "detached" });
  expect(await find(page, "café", 1)).toEqual(["Message in Work"]);
  await page.keyboard.press("Escape");

  // The offer to undo lies over the header, and doesn't outlast a reload.
  await page.reload();
  await page.getByTestId("conversation-filter-trigger").click();
  await page.getByRole("menuitem", { name: "Recycle Bin" }).click();
  await button(page, "Lisbon, Erased in 30 days").click();
  await page.getByTestId("trash-reader").getByText("Meet at the café").waitFor();
  await button(page, "Restore").click();
  await page.getByTestId("trash-empty-state").waitFor();
  await page.getByTestId("trash-close").click();

  await button(page, "More creation options").click();
  await button(page, "Wide search").click();
  await page.getByTestId("search-results").waitFor();
  await page.keyboard.type("cafe");
  await hits(page).filter({ hasText: "river" }).click();
  await target.waitFor();
});

it("keeps a half-written first note over a reload and a killed page, until it is sent", async () => {
  const app = await startAtHome();
  const first = app.page;
  await button(first, "New conversation").click();
  await firstNote(first).fill("Half a");
  await first.reload();
  await button(first, "New conversation").click();
  await first.getByText("Draft restored").waitFor();
  await first.keyboard.type(" thought");
  await whenNoted(first, "Half a thought");
  await app.device.killRenderers();

  const page = await app.open();
  await button(page, "New conversation").click();
  await button(page, "Create conversation").click();
  await message(page, "Half a thought").waitFor();
  await goHome(page);
  await page.reload();
  await button(page, "New conversation").click();
  expect(await firstNote(page).inputValue()).toBe("");
});
