import type { Page } from "playwright-core";
import { whenOpen } from "../../tools/device.ts";
import { median, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";
import { LIST, leave, open, REST_MS } from "../opening.ts";
import { visit } from "../visits.ts";

const ROUNDS = 9;
const SENTENCE = "The light was good on the river this morning, and nobody else was about. ";

/** Ends the conversation with short notes and with long ones, which are drawn cut short. */
async function addNotes(page: Page, conversationId: string): Promise<void> {
  const texts = Array.from({ length: 24 }, (_, n) => SENTENCE.repeat([1, 9, 2, 1, 40, 3][n % 6] ?? 1));
  await page.evaluate(
    async ({ conversationId, texts }) => {
      for (const text of texts) await orvelline.db.sendMessage({ conversationId, text });
    },
    { conversationId, texts },
  );
}

/** The screen as HTML, without the messages that are out of view. */
function pictureOf(page: Page): Promise<string> {
  return page.locator('[data-place="top"]').evaluate((screen) => {
    const copy = screen.cloneNode(true) as Element;
    const copies = copy.querySelectorAll("[data-key]");
    for (const [index, row] of screen.querySelectorAll("[data-key]").entries()) {
      if (row.getBoundingClientRect().bottom < 0) copies[index]?.remove();
    }
    return copy.outerHTML;
  });
}

/** Has the browser alone draw a screen, given as HTML, over the home, and leaves it there. */
async function drawBare(page: Page, html: string): Promise<void> {
  await page.evaluate(
    async ({ html, list }) => {
      const stack = document.querySelector("[data-place]")?.parentElement;
      stack?.insertAdjacentHTML("beforeend", html);
      const screen = stack?.lastElementChild;
      screen?.querySelector(list)?.scrollTo(0, 1e6);
      await new Promise(requestAnimationFrame);
      await new Promise((resolve) => setTimeout(resolve));
    },
    { html, list: LIST },
  );
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).context.newPage();
  const [id = ""] = (await openNotebook(page, origin, { messages: 5000, conversations: 20 })).conversationIds;
  await addNotes(page, id);

  const session = await page.context().newCDPSession(page);
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  async function busy(): Promise<number> {
    const { metrics } = await session.send("Performance.getMetrics");
    return 1000 * (metrics.find(({ name }) => name === "TaskDuration")?.value ?? Number.NaN);
  }
  /** Milliseconds for which the page's thread really ran: a cheap phone takes a multiple of those. */
  async function workOf(action: () => Promise<unknown>): Promise<number> {
    const before = await busy();
    await action();
    return (await busy()) - before;
  }

  const rounds: { app: number; bare: number }[] = [];
  // The first round only warms caches and compilers.
  for (let round = 0; round <= ROUNDS; round++) {
    await visit(page, origin);
    await whenOpen(page);
    await page.getByTestId(`row-avatar-${id}`).waitFor();
    await page.waitForTimeout(2 * REST_MS);
    const app = await workOf(() => open(page, id));
    const html = await pictureOf(page);
    await page.waitForTimeout(REST_MS);
    await leave(page);
    // Once in each visit: a second time in a row, the browser needs a third less.
    const bare = await workOf(() => drawBare(page, html));
    if (round > 0) rounds.push({ app, bare });
  }
  return [
    {
      scenario: "first opening: the page's work until a conversation is drawn",
      value: median(rounds.map(({ app }) => app)),
      baseline: median(rounds.map(({ bare }) => bare)),
      bound: { ratio: 5 },
    },
  ];
};
