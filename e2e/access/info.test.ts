/*
 * Walks from a conversation to its info page and on to the export, the pinned messages, the
 * gallery and the search. The search is left with Escape, which must bring the focus back to the
 * button in the conversation that opened the info page.
 */
import { walk } from "./walker.ts";

walk("the info pages", async ({ page, find, press, stop, leave }) => {
  const inPage = (name: string) => page.locator(`:has(> [data-testid="${name}"])`);
  await press("button", /^Pinned, Lisbon in April/);
  await press("button", "Conversation info");
  await page.getByTestId("conversation-info-title").waitFor();
  await stop("info page", find("heading", "Conversation info"));

  await press("button", "Share");
  await stop("export formats", find("dialog", "Share as"));
  await leave("export formats", find("button", "Share"));
  await page.evaluate(() => {
    // A promise that never settles keeps the export running, so the stop below can't miss it. The
    // call is replaced after the conversation has been opened.
    orvelline.db.messages.getLatestMessages = () => new Promise(() => {});
  });
  await press("button", "Share");
  await press("button", "Text");
  await page.getByTestId("undo-feedback").waitFor();
  await stop("running export", find("button", "Share"));

  await page.getByTestId("info-pinned").press("Enter");
  await stop("pinned page", inPage("pinned-page"));
  await page.keyboard.press("ArrowRight");
  await page.getByTestId("gallery-tab-links").press("Enter");
  await stop("gallery page", page.getByTestId("gallery-tab-links"));
  await page.getByTestId("gallery-back").press("Enter");

  await page.getByTestId("info-search").press("Enter");
  await page.keyboard.type("train");
  await page.getByTestId("reveal-search-hit").first().waitFor();
  await stop("search in the conversation", page.getByRole("searchbox"));
  await leave("info pages", find("button", "Conversation info"));
});
