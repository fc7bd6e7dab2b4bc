/*
 * Times a reload until the frame that shows the first conversation row, against a bare start with
 * the list's query, and counts the rows that a saved draft draws again. A script installed in the
 * browser context puts the promise `listDrawnAt` into each new document, so every visit has its
 * own to wait for. The draft comes last, because it changes the list that the timed reloads draw.
 */
import type { Page } from "playwright-core";
import { LIST_SQL } from "@/repositories/conversations/conversationList";
import { alternate, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";
import { bareStart, visit } from "../visits.ts";

declare global {
  /** The frame that shows the first row, in milliseconds since the navigation began. */
  var listDrawnAt: Promise<number>;
}

// As text: it runs in the page, before the app.
const WATCH_FOR_ROWS = `globalThis.listDrawnAt = new Promise((resolve) => {
  const observer = new MutationObserver(() => {
    const row = document.querySelector("[data-conversation-id]");
    if (!row || row.closest('[style*="visibility: hidden"]')) return;
    observer.disconnect();
    requestAnimationFrame(() => resolve(performance.now()));
  });
  observer.observe(document, { subtree: true, childList: true, attributeFilter: ["style"] });
})`;

/** Writes a draft in the first conversation; answers how many rows beneath are drawn again, and how many differ. */
async function rowsRedrawnByDraft(page: Page): Promise<{ value: number; baseline: number }> {
  const rows = page.locator("[data-conversation-id]");
  const labels = () => rows.evaluateAll((all) => all.map((row) => row.ariaLabel));
  // A counter that doesn't exist yet reads as 0.
  const drawn = () => page.evaluate(() => orvelline.renderCounts.get("home_row") ?? 0);
  await rows.first().click();
  await page.getByTestId("composer-input").click();
  const before = { drawn: await drawn(), labels: await labels() };
  await page.keyboard.insertText("half a thought");
  // The draft's text reaching a row is the sign that the list has been drawn again; reading the
  // counter sooner could miss it.
  await rows.getByText("half a thought").waitFor({ state: "attached" });
  // The baseline counts labels that weren't there before, so a row that only moved isn't counted
  // as different.
  return {
    value: (await drawn()) - before.drawn,
    baseline: (await labels()).filter((label) => !before.labels.includes(label)).length,
  };
}

export const scenario: Scenario = async ({ origin, device }) => {
  const browser = await device();
  await browser.context.addInitScript(WATCH_FOR_ROWS);
  const page = await browser.context.newPage();
  await openNotebook(page, origin, { messages: 50_000, conversations: 1000 });
  // The first load is waited out here, so that it doesn't run into the timed visits.
  await page.evaluate(() => listDrawnAt);

  const { app, bare } = await alternate(45, {
    async app() {
      await visit(page, origin);
      return page.evaluate(() => listDrawnAt);
    },
    // The one parameter says that archived conversations count too.
    bare: () => bareStart(page, origin, LIST_SQL.replace("(? OR", "(1 OR")),
  });

  await visit(page, origin);
  await page.evaluate(() => listDrawnAt);
  return [
    {
      scenario: "home: reload to the drawn list, 1,000 conversations",
      value: app,
      baseline: bare,
      bound: { ratio: 1.5 },
    },
    {
      scenario: "home: rows redrawn by a saved draft, beside those that differ",
      ...(await rowsRedrawnByDraft(page)),
      unit: "rows",
      bound: { atMost: 1 },
    },
  ];
};
