/*
 * Times a search from the input event to the frame that shows its answer, against the same word
 * sent straight to the database, for a frequent, a rare and an absent word. `onScreen` arms a
 * watcher in the page, types and then collects the promise, while `commandAlone` sends the
 * requests itself. Both run on one page that stays loaded, since the watcher's functions live in
 * its globals.
 */
import type { Page } from "playwright-core";
import { SEARCH_ENTITY_TYPES } from "@/domain";
import { INITIAL_SEARCH_STATE, requestFor, SEARCH_DEBOUNCE_MS } from "@/home/search/searchState";
import { whenOpen } from "../../tools/device.ts";
import { alternate, type Figure, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";

const FRAME_MS = 1000 / 60;
const REQUESTS = SEARCH_ENTITY_TYPES.map((type) => requestFor(INITIAL_SEARCH_STATE, type));

declare global {
  /** Milliseconds from the next change of the field to the frame that shows its answer. */
  var timeNextSearch: () => Promise<number>;
  var searchTime: Promise<number>;
}

// As text: it runs in the page.
const WATCH_FOR_ANSWER = `globalThis.timeNextSearch = () => new Promise((resolve) => {
  const list = document.querySelector('[data-testid="search-results"]');
  let typedAt;
  addEventListener("input", () => (typedAt = performance.now()), { once: true, capture: true });
  const observer = new MutationObserver(() => {
    const answer = list.querySelector('[data-testid="search-result"], [role="status"] .text');
    if (!answer?.checkVisibility({ visibilityProperty: true })) return;
    observer.disconnect();
    requestAnimationFrame(() => resolve(performance.now() - typedAt));
  });
  observer.observe(list, { subtree: true, childList: true, attributeFilter: ["style"] });
})`;

async function onScreen(page: Page, word: string): Promise<number> {
  // An empty field brings the conversation rows back, so that the answer of the run before can't
  // be taken for the new one.
  await page.getByRole("searchbox").fill("");
  await page.getByTestId("search-results").locator("[data-conversation-id]").first().waitFor();
  // The braces matter: a returned promise would make `evaluate` wait for an answer to text that is
  // typed only afterwards.
  await page.evaluate(() => {
    globalThis.searchTime = timeNextSearch();
  });
  await page.keyboard.insertText(word);
  // The debounce is a fixed wait that the bare command doesn't have, so it is taken off.
  return (await page.evaluate(() => searchTime)) - SEARCH_DEBOUNCE_MS;
}

function commandAlone(page: Page, word: string): Promise<number> {
  return page.evaluate(
    async ({ word, requests }) => {
      const start = performance.now();
      // The clock stops when the last of the requests has answered.
      await Promise.all(requests.map((options) => orvelline.db.search.searchGlobal(word, options)));
      return performance.now() - start;
    },
    { word, requests: REQUESTS },
  );
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).context.newPage();
  const { commonWord, rareWord } = await openNotebook(page, origin, {
    messages: 50_000,
    conversations: 1000,
  });
  await page.goto(`${origin}/search`);
  await whenOpen(page);
  await page.evaluate(WATCH_FOR_ANSWER);

  const words = { "a frequent word": commonWord, "a rare word": rareWord, "an absent word": "zymurgy" };
  const figures: Figure[] = [];
  for (const [kind, word] of Object.entries(words)) {
    const { app, bare } = await alternate(15, {
      app: () => onScreen(page, word),
      bare: () => commandAlone(page, word),
    });
    figures.push({
      scenario: `search: last letter to the drawn answer, ${kind}`,
      value: app,
      baseline: bare,
      bound: { extra: 3 * FRAME_MS },
    });
  }
  return figures;
};
