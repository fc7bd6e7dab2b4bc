import type { Page } from "playwright-core";
import { TIMELINE_PAGE_SIZE } from "@/conversation/timeline/data/latestItems";
import { watchList } from "@/testing/listWatch";
import { traceFrames } from "../frames.ts";
import { alternate, type Figure, median, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";
import { LIST, leave, open, REST_MS } from "../opening.ts";

const BARE_LIST = '[data-testid="bare-list"]';
const PAGE_MARK = "timeline page";
const WATCHED_MESSAGES = 2000;
const TRACED_MESSAGES = 500;
/** A very fast wheel: 12,000 px a second at 60 frames. */
const NOTCH = 200;
const MOST_NOTCHES = 5000;
const TRACED_RUNS = 3;
const STRETCHES = TRACED_MESSAGES / TIMELINE_PAGE_SIZE;

/** A conversation of 50 messages beside the long one. Both end alike, so that the first screens cost the same. */
function addShortConversation(page: Page, long: string): Promise<string> {
  return page.evaluate(async (long) => {
    const { db } = orvelline;
    const { id } = await db.conversations.createConversation({ title: "Fifty notes" });
    for (let n = 1; n <= 50; n++) {
      const text = `Note ${n}. ${"The light was good on the river this morning. ".repeat(n % 4)}`;
      for (const conversationId of n > 25 ? [id, long] : [id]) await db.sendMessage({ conversationId, text });
    }
    return id;
  }, long);
}

async function inConversation<Result>(
  page: Page,
  id: string,
  task: (openingMs: number) => Promise<Result> | Result,
) {
  const duration = await open(page, id);
  await page.waitForTimeout(REST_MS);
  const result = await task(duration);
  await leave(page);
  return result;
}

/** One notch for each frame: a wheel that went by the clock would put more rows into a frame on a busy machine. */
async function turnWheel(page: Page): Promise<void> {
  await page.mouse.wheel(0, -NOTCH);
  await page.evaluate(() => new Promise(requestAnimationFrame));
}

/** Scrolls through the messages, marks the frames in which a page is asked for or arrives, and counts the notches. */
async function scrollUp(page: Page, messages: number): Promise<number> {
  const loaded = await page.getByTestId("timeline-header-reserve").evaluateHandle((header, mark) => {
    const count = { pages: 0 };
    new MutationObserver(() => {
      performance.mark(mark);
      if (header.childElementCount === 0) count.pages += 1;
    }).observe(header, { childList: true });
    return count;
  }, PAGE_MARK);
  await page.mouse.move(195, 400);
  for (let notches = 1; notches <= MOST_NOTCHES; notches++) {
    await turnWheel(page);
    if (notches % 10 === 0 && (await loaded.jsonValue()).pages * TIMELINE_PAGE_SIZE >= messages)
      return notches;
  }
  throw new Error("The older pages don't arrive.");
}

/** In a run of its own: looking at every row after every frame is script too. */
async function watching(page: Page, scroll: () => Promise<unknown>) {
  const watch = await page.locator(LIST).evaluateHandle(watchList);
  await scroll();
  return watch.jsonValue();
}

interface Scripting {
  notches: number;
  /** Milliseconds of script for a notch, without the frames that load a page. */
  mean: number;
  /**
   * The longest that such a frame's script takes in the median stretch of the way. The machine holds up some frame on
   * any long way; what the app does returns in each stretch.
   */
  longest: number;
}

/** `scroll` answers how many notches it took. */
async function scripting(page: Page, scroll: () => Promise<number>): Promise<Scripting> {
  let notches = 0;
  const frames = await traceFrames(page, PAGE_MARK, async () => {
    notches = await scroll();
  });
  const scripts = frames.filter(({ marked }) => !marked).map(({ script }) => script);
  const length = Math.ceil(scripts.length / STRETCHES);
  const longest = Array.from({ length: STRETCHES }, (_, n) =>
    Math.max(0, ...scripts.slice(n * length, (n + 1) * length)),
  );
  return { notches, mean: scripts.reduce((sum, ms) => sum + ms) / notches, longest: median(longest) };
}

/** The same wheel over the same distance, on a page that only keeps a window of plain rows. */
async function bareScrolling(page: Page, origin: string, notches: number): Promise<Scripting> {
  async function scroll() {
    await page.evaluate((mark) => void performance.mark(mark), PAGE_MARK);
    await page.mouse.move(195, 400);
    for (let notch = 0; notch < notches; notch++) await turnWheel(page);
    return notches;
  }
  await page.bringToFront();
  await page.goto(`${origin}/bench/pages/bareList.html`);
  await page.locator(`${BARE_LIST} [data-key]`).first().waitFor();
  return scripting(page, scroll);
}

async function scrolling(page: Page, barePage: Page, origin: string, id: string): Promise<Figure[]> {
  const seen = await inConversation(page, id, () => watching(page, () => scrollUp(page, WATCHED_MESSAGES)));
  const runs: { app: Scripting; bare: Scripting }[] = [];
  while (runs.length < TRACED_RUNS) {
    await page.bringToFront();
    const app = await inConversation(page, id, () => scripting(page, () => scrollUp(page, TRACED_MESSAGES)));
    runs.push({ app, bare: await bareScrolling(barePage, origin, app.notches) });
  }
  // Without a bound: the same app takes 3 to 6 times as long as the bare list, depending on the machine.
  const script = (name: string, key: "longest" | "mean"): Figure => ({
    scenario: `timeline: wheel through 500 messages, ${name}`,
    value: median(runs.map(({ app }) => app[key])),
    baseline: median(runs.map(({ bare }) => bare[key])),
  });
  const figure = (name: string, value: number, unit: string, atMost?: number): Figure => ({
    scenario: `timeline: wheel through 2,000 messages, ${name}`,
    value,
    unit,
    bound: atMost === undefined ? undefined : { atMost },
  });
  return [
    script("longest script of a frame", "longest"),
    script("mean script of a notch", "mean"),
    figure("most rows mounted", seen.mostRows, "rows", 99),
    figure("largest shift", seen.largestShift, "px", 1),
    figure("frames with a gap", seen.blankFrames, "frames"),
  ];
}

/** How many cells are drawn until an arriving message is on the screen: the most of a few arrivals. */
async function appending(page: Page, conversationId: string): Promise<number> {
  const counts: number[] = [];
  while (counts.length < 5) {
    const drawn = await page.evaluate(async (conversationId) => {
      const before = orvelline.renderCounts.get("message_cell") ?? 0;
      const { id } = await orvelline.db.sendMessage({ conversationId, text: "One more." });
      while (!document.querySelector(`[data-key="${id}"]`)) await new Promise(requestAnimationFrame);
      await new Promise(requestAnimationFrame);
      return (orvelline.renderCounts.get("message_cell") ?? 0) - before;
    }, conversationId);
    counts.push(drawn);
    await page.waitForTimeout(REST_MS);
  }
  return Math.max(...counts);
}

export const scenario: Scenario = async ({ origin, device }) => {
  const { context } = await device();
  const [barePage, page] = [await context.newPage(), await context.newPage()];
  const [long = ""] = (await openNotebook(page, origin, { messages: 20_000, conversations: 2 }))
    .conversationIds;
  const short = await addShortConversation(page, long);
  await page.waitForTimeout(REST_MS);

  const opening = await alternate(9, {
    long: () => inConversation(page, long, (ms) => ms),
    short: () => inConversation(page, short, (ms) => ms),
  });
  return [
    {
      scenario: "timeline: opening 10,000 messages, against 50",
      value: opening.long,
      baseline: opening.short,
      bound: { ratio: 2 },
    },
    {
      scenario: "timeline: cells drawn for a message after 10,000, against 50",
      value: await inConversation(page, long, () => appending(page, long)),
      baseline: await inConversation(page, short, () => appending(page, short)),
      unit: "cells",
      bound: { atMost: 2 },
    },
    ...(await scrolling(page, barePage, origin, long)),
  ];
};
