import type { Page } from "playwright-core";
import { LIST_SQL } from "@/repositories/conversations/conversationList";
import { alternate, type Road } from "../harness.ts";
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

/** How many rows are drawn again when the draft of the first conversation in sight changes. */
async function rowsRedrawnByDraft(page: Page): Promise<number> {
  const row = page.locator("[data-conversation-id]").first();
  const conversationId = (await row.getAttribute("data-conversation-id")) ?? "";
  const drawn = () => page.evaluate(() => orvelline.renderCounts.get("home_row") ?? 0);
  const before = await drawn();
  await page.evaluate(
    (conversationId) => orvelline.db.drafts.upsertDraft({ conversationId, text: "half a thought" }),
    conversationId,
  );
  await row.getByText("half a thought").waitFor();
  return (await drawn()) - before;
}

export const road: Road = async ({ origin, device }) => {
  const browser = await device();
  await browser.context.addInitScript(WATCH_FOR_ROWS);
  const page = await browser.context.newPage();
  await openNotebook(page, origin, { messages: 50_000, conversations: 1000 });
  await page.evaluate(() => listDrawnAt);

  const { app, bare } = await alternate(15, {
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
      road: "home: reload to the drawn list, 1,000 conversations",
      value: app,
      baseline: bare,
      bound: { ratio: 1.5 },
    },
    {
      road: "home: a saved draft redraws",
      value: await rowsRedrawnByDraft(page),
      unit: "rows",
      bound: { atMost: 1 },
    },
  ];
};
