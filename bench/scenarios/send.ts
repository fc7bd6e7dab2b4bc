/*
 * Times a message from pressing Send to its being drawn, against the bare send command in another
 * conversation, and then counts how often typing draws the timeline and its messages. Both timed
 * tasks rest first, so that the arrival before and the stored draft don't fall into the measured
 * time. The typing counts follow on the same open conversation, first within one line, then over
 * two new ones.
 */
import type { Page } from "playwright-core";
import { field, type } from "../../e2e/support/writing.ts";
import { alternate, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";
import { pressSend } from "../sending.ts";

const FRAME_MS = 1000 / 60;
/** Longer than the arrival of a message and than the writing of a draft. */
const REST_MS = 600;

/**
 * The clock runs inside the page, so the way between the benchmark's process and the browser isn't
 * counted.
 */
function sendCommand(page: Page, conversationId: string, text: string): Promise<number> {
  return page.evaluate(
    async (input) => {
      const start = performance.now();
      await orvelline.db.sendMessage(input);
      return performance.now() - start;
    },
    { conversationId, text },
  );
}

/** How often the list and its messages are drawn while this text is typed and its draft is stored. */
async function drawsWhileTyping(page: Page, text: string) {
  const read = () => page.evaluate(() => Object.fromEntries(orvelline.renderCounts));
  // Draws that are still due from earlier steps must be over before the first reading, and the
  // draft's own must be over before the second.
  await page.waitForTimeout(REST_MS);
  const before = await read();
  await type(page, text);
  await page.waitForTimeout(REST_MS);
  const after = await read();
  const draws = (counter: string) => (after[counter] ?? 0) - (before[counter] ?? 0);
  return { list: draws("timeline"), messages: draws("message_cell") };
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).open(origin);
  const filled = await openNotebook(page, origin, { messages: 50_000, conversations: 1_000 });
  const [shown, unseen = ""] = filled.conversationIds;
  await page.goto(`${origin}/conversation/${shown}`);
  await page.getByTestId("message-canvas").last().waitFor();
  await field(page).click();

  // Both tasks share the counter, so no two of these messages have the same text and a drawn one
  // can't be mistaken for an earlier one.
  let count = 0;
  const nextText = () => `A thought worth keeping, the ${++count}th.`;
  const { drawn, command } = await alternate(21, {
    async drawn() {
      const text = nextText();
      await page.keyboard.insertText(text);
      await page.waitForTimeout(REST_MS);
      return pressSend(page, text);
    },
    async command() {
      await page.waitForTimeout(REST_MS);
      return sendCommand(page, unseen, nextText());
    },
  });

  const inLine = await drawsWhileTyping(page, "Within one line");
  // A composer that grows needs more room under the last row: the list is drawn for that, its messages aren't.
  const growing = await drawsWhileTyping(page, "\nA second line\nand a third");
  const none = { unit: "draws", bound: { atMost: 0 } };
  return [
    {
      scenario: "send: from Send to the drawn message",
      value: drawn,
      baseline: command,
      bound: { extra: 3 * FRAME_MS },
    },
    {
      scenario: "send: typing draws the timeline, within a line",
      value: inLine.list + inLine.messages,
      ...none,
    },
    { scenario: "send: typing draws its messages, over two new lines", value: growing.messages, ...none },
    {
      scenario: "send: typing draws the list's frame, over two new lines",
      value: growing.list,
      unit: "draws",
    },
  ];
};
