/*
 * Measures how long a conversation takes to export as Markdown and as PDF, and how soon a search
 * inside one shows its hits. Markdown is set beside a plain read of the same messages, and the
 * search beside the bare query. Each measured action first plants a watcher in the page, which
 * leaves a promise in the global `watched`; the action follows, and Node then waits for that
 * promise. The watcher must be in place before the press or the typing that it times.
 */
import type { Page } from "playwright-core";
import { REVEAL_SEARCH_DEBOUNCE_MS } from "@/conversation/panels/search/conversationSearch";
import { whenOpen } from "../../tools/device.ts";
import { alternate, type Figure, median, type Scenario } from "../harness.ts";
import { type NotebookSize, openNotebook } from "../notebooks.ts";

const FRAME_MS = 1000 / 60;

// As text: these run in the page.

/** From the sheet's going to the finished file, with the page's longest task on the way. */
const WATCH_EXPORT = `globalThis.watched = new Promise((resolve) => {
  let start;
  let longest = 0;
  const note = (entries) => (longest = Math.max(longest, ...entries.map((entry) => entry.duration)));
  const tasks = new PerformanceObserver((list) => note(list.getEntries()));
  tasks.observe({ type: "longtask" });
  const sheet = new MutationObserver(() => {
    if (!document.querySelector('[data-testid="export-sheet"]')) start ??= performance.now();
  });
  sheet.observe(document.body, { subtree: true, childList: true });
  HTMLAnchorElement.prototype.click = () => {
    const time = performance.now() - start;
    sheet.disconnect();
    setTimeout(() => resolve({ time, longest: note(tasks.takeRecords()) }), 100);
  };
}); undefined`;

/**
 * Runs from the first input event to the frame after the first hit appears. The panel must be on
 * the screen already, without hits of an earlier search, or any change in it would end the wait
 * too soon. The closing `undefined` keeps `evaluate` from waiting for the promise, which can't
 * resolve before the word is typed.
 */
const WATCH_SEARCH = `globalThis.watched = new Promise((resolve) => {
  const panel = document.querySelector('[data-testid="reveal-search"]');
  let typedAt;
  addEventListener("input", () => (typedAt = performance.now()), { once: true, capture: true });
  const observer = new MutationObserver(() => {
    if (!panel.querySelector('[data-testid="reveal-search-hit"]')) return;
    observer.disconnect();
    requestAnimationFrame(() => resolve(performance.now() - typedAt));
  });
  observer.observe(panel, { subtree: true, childList: true });
}); undefined`;

async function openInfo(page: Page, origin: string, size: NotebookSize) {
  const filled = await openNotebook(page, origin, size);
  const id = filled.conversationIds[0] as string;
  await page.goto(`${origin}/conversation/${id}`);
  await whenOpen(page);
  await page.getByTestId("conversation-title-button").click();
  await page.getByRole("dialog", { name: "Conversation info" }).waitFor();
  return { ...filled, id };
}

/**
 * Needs the info dialog open. The watcher goes in while the sheet is still shown, since it starts
 * its clock when the sheet goes. It also replaces the click of links, so the finished file ends
 * the measurement instead of being downloaded.
 */
async function exported(page: Page, format: string) {
  await page.getByTestId("info-share").press("Enter");
  await page.getByTestId("export-sheet").waitFor();
  await page.evaluate(WATCH_EXPORT);
  await page.getByTestId(`export-${format}`).click();
  return page.evaluate<{ time: number; longest: number }>("watched");
}

function readAll(page: Page, id: string): Promise<number> {
  return page.evaluate(async (id) => {
    const start = performance.now();
    const { messages } = orvelline.db;
    let [oldest] = await messages.getLatestMessages(id, 500);
    // Goes back page by page, with the first message of each page as the next cursor, until a page
    // comes back empty. For 50,000 messages that makes 100 full pages and one empty read.
    while (oldest) [oldest] = await messages.getMessagesBefore(id, oldest, 500);
    return performance.now() - start;
  }, id);
}

async function searched(page: Page, word: string): Promise<number> {
  // Clears the last round's word and waits for the prompt, so that no old hit is left when the
  // watcher starts. The new word goes in as one input event, and the debounce, a fixed wait, is
  // taken off the result.
  await page.getByRole("searchbox").fill("");
  await page.getByText("Type to search the messages").waitFor();
  await page.evaluate(WATCH_SEARCH);
  await page.keyboard.insertText(word);
  return (await page.evaluate<number>("watched")) - REVEAL_SEARCH_DEBOUNCE_MS;
}

function searchAlone(page: Page, id: string, word: string): Promise<number> {
  return page.evaluate(
    async ({ id, word }) => {
      const start = performance.now();
      await orvelline.db.search.searchConversation(id, word, { limit: 60 });
      return performance.now() - start;
    },
    { id, word },
  );
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).context.newPage();
  const longestTask = (kind: string, value: number): Figure => ({
    scenario: `export: the page's longest task during ${kind} (0 is under 50 ms)`,
    value,
    bound: { atMost: 100 },
  });

  const all = await openInfo(page, origin, { messages: 50_000, conversations: 1 });
  // `alternate` hands back one number for each entry, so the longest tasks are gathered on the
  // side.
  const tasks: number[] = [];
  const markdown = await alternate(2, {
    async app() {
      const { time, longest } = await exported(page, "md");
      tasks.push(longest);
      return time;
    },
    bare: () => readAll(page, all.id),
  });

  await openInfo(page, origin, { messages: 5000, conversations: 1 });
  const pdf = await exported(page, "pdf");

  const half = await openInfo(page, origin, { messages: 50_000, conversations: 1000 });
  // The search panel opens once and stays open for all the rounds.
  await page.getByTestId("info-search").press("Enter");
  const search = await alternate(7, {
    app: () => searched(page, half.commonWord),
    bare: () => searchAlone(page, half.id, half.commonWord),
  });

  return [
    {
      scenario: "export: 50,000 messages as Markdown, beside reading them",
      value: markdown.app,
      baseline: markdown.bare,
      bound: { ratio: 2 },
    },
    longestTask("Markdown", median(tasks)),
    { scenario: "export: 5,000 messages as PDF", value: pdf.time },
    longestTask("PDF", pdf.longest),
    {
      scenario: "search inside 25,000 messages: last letter to the drawn hits",
      value: search.app,
      baseline: search.bare,
      bound: { extra: 3 * FRAME_MS },
    },
  ];
};
