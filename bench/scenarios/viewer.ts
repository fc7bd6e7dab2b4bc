/*
 * Measures the attachment viewer: the time to the first page of a long PDF beside a bare PDF page,
 * the draws during a pinch, and the workers and video players that stay after fifty openings.
 * WATCH goes into both pages and keeps the counters and the timer that these tasks read. The
 * scenario sends five attachments first, and the tasks then find them by the place of their tile
 * or by file name.
 */
import type { Page } from "playwright-core";
import { pdfFile, wordFile, wordParagraph } from "@/testing/documents";
import { clipFile, photoFile, sendAttachment } from "../../tools/sendAttachment.ts";
import { alternate, type Figure, type Scenario } from "../harness.ts";

declare global {
  // Grows with each commit that React reports to the hook, whichever component caused it.
  var commits: number;
  /** Every video element that was ever given a file. */
  var players: Set<HTMLVideoElement>;
  /** Milliseconds from `start` until the first page stands with its text. */
  var timeFirstPage: (start: () => void) => Promise<number>;
  // Resolves to the function that closes the bare PDF again.
  var closeBarePdf: Promise<() => void>;
}

// As text: it runs in the page. React calls this hook at every draw, also in a release build.
const WATCH = `
  globalThis.commits = 0;
  globalThis.__REACT_DEVTOOLS_GLOBAL_HOOK__ = { supportsFiber: true, inject: () => 1, onCommitFiberRoot: () => commits++ };
  globalThis.players = new Set();
  addEventListener("loadstart", ({ target }) => players.add(target), true);
  globalThis.timeFirstPage = (start) => new Promise((resolve) => {
    const startedAt = performance.now();
    const check = () => document.querySelector('[data-page-number="1"]:not(.loadingIcon) .textLayer span')
      ? resolve(performance.now() - startedAt)
      : requestAnimationFrame(check);
    start();
    check();
  });`;

const LINES = Array.from({ length: 28 }, (_, line) => `Line ${line} of a page that is full of plain words.`);
const BOOK = pdfFile(Array.from({ length: 500 }, () => LINES));

/**
 * Returns only when the viewer has left the document, so that the next opening can't find the old
 * one.
 */
async function close(page: Page): Promise<void> {
  await page.keyboard.press("Escape");
  await page.waitForFunction(() => !document.querySelector("[data-testid=media-viewer]"));
}

async function firstPage(page: Page, barePage: Page): Promise<Figure> {
  const { app, bare } = await alternate(5, {
    async app() {
      await page.bringToFront();
      const row = page.getByTestId("file-row").filter({ hasText: "Book.pdf" });
      // The click happens inside the page, within the timer, so the automation's own delay isn't
      // measured.
      const time = await row.evaluate((element: HTMLElement) => timeFirstPage(() => element.click()));
      await close(page);
      return time;
    },
    async bare() {
      await barePage.bringToFront();
      // The file crosses into the page as text and is turned back into bytes there, before the
      // clock starts; this holds only for a file that is valid UTF-8.
      return barePage.evaluate(async (text) => {
        const bytes = new TextEncoder().encode(text);
        const time = await timeFirstPage(() =>
          Object.assign(globalThis, { closeBarePdf: showBarePdf(bytes) }),
        );
        // Closed after each run, as a page left standing would end the next wait at once.
        (await closeBarePdf)();
        return time;
      }, new TextDecoder().decode(BOOK));
    },
  });
  return {
    scenario: "viewer: the first page of a PDF of 500",
    value: app,
    baseline: bare,
    bound: { ratio: 1.5 },
  };
}

async function pinch(page: Page): Promise<Figure> {
  await page.getByTestId("media-tile").first().click();
  await page.getByTestId("zoomable-image").waitFor();
  await page.waitForTimeout(1500);
  const session = await page.context().newCDPSession(page);
  const before = await page.evaluate(() => commits);
  // The fingers start at x 155 and 235, 80 px apart, and end at 35 and 355, 320 px apart: four
  // times the distance, which is the `scale(4)` awaited below.
  for (let step = 0; step <= 60; step++) {
    const touchPoints = [-1, 1].map((side, id) => ({ id, x: 195 + side * (40 + 2 * step), y: 400 }));
    await session.send("Input.dispatchTouchEvent", {
      type: step === 0 ? "touchStart" : "touchMove",
      touchPoints,
    });
  }
  await session.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  await page.locator('[data-testid=zoomable-image] > [style*="scale(4)"]').waitFor();
  const value = (await page.evaluate(() => commits)) - before;
  await close(page);
  return { scenario: "viewer: draws during a pinch", value, unit: "draws", bound: { atMost: 0 } };
}

async function leftBehind(page: Page): Promise<Figure[]> {
  const kinds = [
    [page.getByTestId("media-tile").first(), "zoomable-image"],
    [page.getByTestId("media-tile").last(), "video-scrubber"],
    [page.getByTestId("file-row").filter({ hasText: "Plan.docx" }), "document-scroll"],
    [page.getByTestId("file-row").filter({ hasText: "Note.pdf" }), "pdf-page-indicator"],
    // Closed while it is still opening.
    [page.getByTestId("file-row").filter({ hasText: "Book.pdf" }), "pdf-page"],
  ] as const;
  // Ten rounds of the five kinds make the 50 attachments.
  for (const [tile, shown] of Array.from({ length: 10 }, () => kinds).flat()) {
    await tile.dispatchEvent("click");
    await page.getByTestId(shown).waitFor();
    await close(page);
  }
  // What is let go a little after closing gets time to end before it is counted.
  await page.waitForTimeout(2000);
  const workers = page.workers().filter((worker) => /pdfWorker|readerWorker/.test(worker.url())).length;
  // A player counts as held while it has its `src` attribute, even if its element has left the
  // document.
  const held = await page.evaluate(() => [...players].filter((player) => player.hasAttribute("src")).length);
  return [
    {
      scenario: "viewer: workers left after 50 attachments",
      value: workers,
      unit: "workers",
      bound: { atMost: 0 },
    },
    {
      scenario: "viewer: players left after 50 attachments",
      value: held,
      unit: "players",
      bound: { atMost: 0 },
    },
  ];
}

export const scenario: Scenario = async ({ origin, device }) => {
  const { context, open } = await device({ hasTouch: true });
  // Installed before the pages open, since an init script has no effect on a document that is
  // already loaded.
  await context.addInitScript(WATCH);
  const barePage = await open(`${origin}/bench/pages/barePdf.html`);
  const page = await open(origin);
  await page.getByTestId("intro-skip").click();
  await page.getByTestId("composer-input").waitFor();
  await sendAttachment(page, await photoFile(page, 0));
  await sendAttachment(page, await clipFile(page));
  await sendAttachment(page, { name: "Plan.docx", content: wordFile(wordParagraph("Sail")) });
  await sendAttachment(page, { name: "Note.pdf", content: pdfFile([LINES]) });
  await sendAttachment(page, { name: "Book.pdf", content: BOOK });

  const first = await firstPage(page, barePage);
  await page.bringToFront();
  return [first, await pinch(page), ...(await leftBehind(page))];
};
