import type { Page } from "playwright-core";
import { whenOpen } from "../../tools/device.ts";
import { alternate, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";

/** The whole time, and the longest wait of the reads that were asked for meanwhile. */
const duplicate = (page: Page, conversationId: string) =>
  page.evaluate(async (conversationId) => {
    const { db } = orvelline;
    const start = performance.now();
    let whole = 0;
    let longestWait = 0;
    const copying = db.duplicateConversation({ conversationId }).then(() => {
      whole = performance.now() - start;
    });
    while (whole === 0) {
      const asked = performance.now();
      await db.timeline.getLatestItems(conversationId, 50);
      longestWait = Math.max(longestWait, performance.now() - asked);
    }
    await copying;
    return { whole, longestWait };
  }, conversationId);

const copyBare = (page: Page, conversationId: string) =>
  page.evaluate(async (conversationId) => {
    const start = performance.now();
    await orvelline.db.development?.copyBare(conversationId);
    return performance.now() - start;
  }, conversationId);

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).context.newPage();
  const { conversationIds } = await openNotebook(page, origin, { messages: 20_000, conversations: 2 });
  const [long = ""] = conversationIds;
  // A screen that listens to nothing, so that no reload of a list stands in line with the calls.
  await page.goto(`${origin}/settings`);
  await whenOpen(page);
  const waits: number[] = [];
  const { whole, bare } = await alternate(5, {
    async whole() {
      const { whole, longestWait } = await duplicate(page, long);
      waits.push(longestWait);
      return whole;
    },
    bare: () => copyBare(page, long),
  });
  return [
    {
      scenario: "duplicate: 10,000 messages, against a bare copy of their rows",
      value: whole,
      baseline: bare,
      bound: { ratio: 3 },
    },
    {
      scenario: "duplicate: the longest wait of another read",
      // Without the first round, which only warms.
      value: Math.max(...waits.slice(1)),
      bound: { atMost: 500 },
    },
  ];
};
