import type { Page } from "playwright-core";
import { expect } from "vitest";
import { field } from "./writing.ts";

/** The open conversation holds exactly these messages, and this text in its field. */
export async function expectConversation(page: Page, messages: string[], draft = ""): Promise<void> {
  // The field is empty, too, while it waits for its draft.
  await field(page).and(page.locator('[aria-busy="false"]')).waitFor();
  await expect
    .poll(async () => ({
      messages: await page.getByTestId("message-canvas").allTextContents(),
      draft: await field(page).textContent(),
    }))
    .toEqual({ messages: messages.map((text) => expect.stringContaining(text)), draft });
  // A start may still be writing the history from the home's entry on, and a reload there would open the home.
  await page.waitForURL(/\/(conversation|onboarding)/, { waitUntil: "commit" });
}

/** Whether the browser's synchronous storage holds the text, which is when a crash can't take it any more. */
export const whenNoted = (page: Page, text: string): Promise<unknown> =>
  page.waitForFunction((text) => Object.values(localStorage).some((record) => record.includes(text)), text);

/** The highlight fades, so the page itself keeps watch. The answer waits for the text of the marked message. */
export async function watchForHighlight(page: Page) {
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
