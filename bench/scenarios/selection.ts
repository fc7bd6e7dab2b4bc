/*
 * Times a favourite from the call that stores it to the frame that draws its chip, against the
 * same call in the conversation that isn't shown, and counts what is drawn when one more message
 * is ticked. `favorite` serves both timings, and each run uses up one message that isn't a
 * favourite yet, from a list gathered before the first. Ticking comes after the timings, because
 * it puts the conversation into selection.
 */
import type { Page } from "playwright-core";
import { alternate, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";

const FRAME_MS = 1000 / 60;
/** Longer than what a mark sets moving. */
const REST_MS = 400;
const OWN_DRAWS = ["selection_row", "selection_bar"];

/** Milliseconds until the favourite is stored or, with `drawn`, until the end of the frame that draws its chip. */
async function favorite(page: Page, messageId: string, drawn: boolean): Promise<number> {
  await page.waitForTimeout(REST_MS);
  return page.evaluate(
    async ({ messageId, drawn }) => {
      const chips = document.querySelector('[data-testid="favorite-chips"]');
      const firstBefore = chips?.firstElementChild;
      const start = performance.now();
      const stored = orvelline.db.marks.setMessageMark(messageId, "favorite", true);
      if (drawn) {
        // Waits at least one frame, and ends only once another element stands first in the row of
        // chips.
        do await new Promise(requestAnimationFrame);
        while (chips?.firstElementChild === firstBefore);
        // Animation frame callbacks run before the browser paints, so a further task is needed to
        // reach the frame's end.
        await new Promise((painted) => setTimeout(painted));
      }
      await stored;
      return performance.now() - start;
    },
    { messageId, drawn },
  );
}

/** By counter, what is drawn while one more message is ticked. */
async function drawsOfTick(page: Page): Promise<[string, number][]> {
  const read = () => page.evaluate(() => Object.fromEntries(orvelline.renderCounts));
  await page.getByRole("button", { name: "Conversation options" }).click();
  await page.getByRole("menuitem", { name: "Select" }).click();
  const row = page.getByTestId("selection-row").last();
  // A row that takes the focus is kept mounted by the list, which commits once for that, tick or no tick.
  await row.focus();
  // Focus and pointer are both in place before the counters are read, so that the click adds just
  // the tick.
  await row.hover();
  await page.waitForTimeout(2 * REST_MS);
  const before = await read();
  await row.click();
  await page.waitForTimeout(REST_MS);
  return Object.entries(await read()).map(([name, count]) => [name, count - (before[name] ?? 0)]);
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).open(origin);
  const { conversationIds } = await openNotebook(page, origin, { messages: 20_000, conversations: 2 });
  const [shown = "", unseen = ""] = conversationIds;
  const unmarked = (conversationId: string) =>
    page.evaluate(async (id) => {
      // A message that is a favourite already would bring no new chip, so such messages are left
      // out.
      const { favorites } = await orvelline.db.marks.getConversationMarks(id);
      const messages = await orvelline.db.messages.getLatestMessages(id, 30);
      return messages
        .map((message) => message.id)
        .filter((each) => !favorites.some(({ messageId }) => messageId === each));
    }, conversationId);
  const [here, elsewhere] = [await unmarked(shown), await unmarked(unseen)];
  // Taken from the other end than the timed ones; with this mark stored, the page opens with a
  // chip.
  await favorite(page, here.pop() ?? "", false);
  await page.goto(`${origin}/conversation/${shown}`);
  await page.getByTestId("favorite-chip").first().waitFor();

  const { drawn, command } = await alternate(15, {
    drawn: () => favorite(page, here.shift() ?? "", true),
    command: () => favorite(page, elsewhere.shift() ?? "", false),
  });
  const draws = await drawsOfTick(page);
  // With `own` true this adds the counters in OWN_DRAWS, with false all the others.
  const sum = (own: boolean) =>
    draws.reduce((all, [name, count]) => all + (OWN_DRAWS.includes(name) === own ? count : 0), 0);
  return [
    {
      scenario: "selection: from a favourite to its drawn chip, among 10,000 messages",
      value: drawn,
      baseline: command,
      bound: { extra: 3 * FRAME_MS },
    },
    {
      scenario: "selection: a tick draws its row and the bar",
      value: sum(true),
      unit: "draws",
      bound: { atMost: 2 },
    },
    {
      scenario: "selection: a tick draws anything else",
      value: sum(false),
      unit: "draws",
      bound: { atMost: 0 },
    },
  ];
};
