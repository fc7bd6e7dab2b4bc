import type { Page } from "playwright-core";

const PAUSE_MS = 300;

/** Goes to the address from an idle page of the same origin, so that no start waits for the worker before it. */
export async function visit(page: Page, address: string): Promise<void> {
  await page.goto(new URL("/icons/icon.svg", address).href);
  await page.waitForTimeout(PAUSE_MS);
  await page.goto(address);
}

/** Milliseconds from the navigation until an empty page has the rows of `sql` from the notebook's file. */
export async function bareStart(page: Page, origin: string, sql: string): Promise<number> {
  await visit(page, `${origin}/bench/pages/bare.html?${new URLSearchParams({ sql })}`);
  return page.evaluate(() => bareAnswerAt);
}
