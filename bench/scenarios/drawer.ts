import type { Page } from "playwright-core";
import { median, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";
import { visit } from "../visits.ts";

declare global {
  /** The longest that the page has kept a message waiting since this was last set to 0. */
  var longestTask: number;
}

// As text: it runs in the page. The browser's own report of long tasks says nothing below 50 ms.
const WATCH_TASKS = `{
  const { port1, port2 } = new MessageChannel();
  let last = performance.now();
  globalThis.longestTask = 0;
  port1.onmessage = () => {
    const now = performance.now();
    longestTask = Math.max(longestTask, now - last);
    last = now;
    port2.postMessage(0);
  };
  port2.postMessage(0);
}`;

/** Long enough for what a start leaves to idle time. */
const IDLE_MS = 1500;

/** From the press until the board is filled and the storage cards stand ready behind it. */
async function longestTaskOfOpening(page: Page): Promise<number> {
  await page.evaluate(WATCH_TASKS);
  return page.evaluate(async () => {
    document.querySelector<HTMLElement>('[data-testid="open-profile-sidebar"]')?.click();
    for (let ready = false; !ready; await new Promise((resolve) => setTimeout(resolve, 100))) {
      const measured = document.querySelector('[data-testid="storage-heaviest-total"]') !== null;
      ready = measured && !document.querySelector('[aria-label="Active days: 0"]');
    }
    return longestTask;
  });
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).context.newPage();
  await openNotebook(page, origin, { messages: 50_000, conversations: 1000, attachments: 5000 });
  const longest: number[] = [];
  let drawnAtStart = 0;
  for (let round = 0; round < 5; round++) {
    await visit(page, origin);
    await page.locator("[data-conversation-id]").first().waitFor();
    await page.waitForTimeout(IDLE_MS);
    drawnAtStart += await page.evaluate(() => orvelline.renderCounts.get("profile_sidebar") ?? 0);
    longest.push(await longestTaskOfOpening(page));
  }
  return [
    {
      scenario: "drawer: longest task of its first opening, 50,000 messages and 5,000 attachments",
      value: median(longest),
      bound: { atMost: 50 },
    },
    {
      scenario: "drawer: draws of its content at the start",
      value: drawnAtStart,
      unit: "draws",
      bound: { atMost: 0 },
    },
  ];
};
