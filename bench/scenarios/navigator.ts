/*
 * Counts what is drawn while the timeline navigator is dragged and how many of its cards are
 * mounted, then looks for its code among the scripts that the start page names. The view is
 * opened, moved by one key press and left to settle first, so that the count covers the drag
 * alone.
 */
import type { Page } from "playwright-core";
import type { Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";

/** Long enough for the zoom, and for the cards to read their messages. */
const SETTLE_MS = 1500;
/** One identifier from the navigator's code, and one from the calendar's. */
const LATER_CODE = ["conversation-spatial-navigator", "home-calendar-pager"];

/**
 * Adds up every counter, so a draw of whichever component shows in the difference.
 */
const draws = (page: Page) =>
  page.evaluate(() => [...orvelline.renderCounts.values()].reduce((sum, count) => sum + count, 0));

/** The scripts that the page itself names, which are all fetched before it starts. */
async function firstScripts(page: Page, origin: string): Promise<string> {
  const read = async (path: string) => (await page.request.get(new URL(path, origin).href)).text();
  // Takes each run of characters that ends in `.js` right before a double quote; a page without
  // one gives an empty list.
  const paths = (await read("/")).match(/[^"]+\.js(?=")/g) ?? [];
  return (await Promise.all(paths.map(read))).join();
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).context.newPage();
  await openNotebook(page, origin, { messages: 50_000, conversations: 1000 });
  await page.getByRole("button", { name: "More creation options" }).click();
  await page.getByRole("button", { name: "Timeline" }).click();
  const cards = page.locator('[data-testid^="spatial-conversation-"]');
  await page.getByTestId("spatial-delete").waitFor();
  await page.keyboard.press("ArrowRight");
  await cards.nth(2).waitFor({ state: "attached" });
  await page.waitForTimeout(SETTLE_MS);

  const before = await draws(page);
  // The drag goes 260 px to the left in 40 moves of 6.5 px.
  await page.mouse.move(320, 400);
  await page.mouse.down();
  await page.mouse.move(60, 400, { steps: 40 });
  const drawn = (await draws(page)) - before;
  // Counted before the button is released, while the pan still holds.
  const mounted = await cards.count();
  await page.mouse.up();

  const scripts = await firstScripts(page, origin);
  return [
    {
      scenario: "navigator: draws during a pan, 1,000 conversations",
      value: drawn,
      unit: "draws",
      bound: { atMost: 0 },
    },
    { scenario: "navigator: cards mounted", value: mounted, unit: "cards", bound: { atMost: 3 } },
    {
      scenario: "navigator and calendar: how many of them are in the first script",
      value: LATER_CODE.filter((name) => scripts.includes(name)).length,
      unit: "views",
      bound: { atMost: 0 },
    },
  ];
};
