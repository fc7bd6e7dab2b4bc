import type { Page } from "playwright-core";
import { serializeMarks, type TextMark } from "@/domain";
import { alternate, type Figure, median, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";

const FRAME_MS = 1000 / 60;
/** The probe of a screen's opening asks for every frame, which without a frame limit takes a whole core. */
const SETTLE_MS = 6_500;
const FIELD = '[data-testid="composer-input"]';
const TEXT = "A thought that goes on and on, word after word. ".repeat(105).slice(0, 5_000);
const MARKS: TextMark[] = Array.from({ length: 100 }, (_, index) => ({
  start: index * 50,
  end: index * 50 + 12,
  type: index % 2 ? "italic" : "bold",
}));

/** Milliseconds from a key going down until the frame after it has been drawn, the median of a few words. */
async function typeWords(page: Page): Promise<number> {
  await page.bringToFront();
  const samples: number[] = [];
  for (const key of "some more ") {
    const timing = await page.evaluateHandle(() => ({
      drawn: new Promise<number>((resolve) => {
        addEventListener(
          "keydown",
          ({ timeStamp }) => {
            const { port1, port2 } = new MessageChannel();
            port1.addEventListener("message", () => resolve(performance.now() - timeStamp));
            port1.start();
            addEventListener("input", () => requestAnimationFrame(() => port2.postMessage(null)), {
              once: true,
            });
          },
          { once: true, capture: true },
        );
      }),
    }));
    await page.keyboard.press(key);
    samples.push(await timing.evaluate(({ drawn }) => drawn));
  }
  return median(samples);
}

/** Puts the caret this far through the text, and into view. */
function placeCaret(page: Page, share: number): Promise<void> {
  return page.locator(FIELD).evaluate((field, share) => {
    const span = field.children[Math.floor((field.children.length - 2) * share)];
    field.focus();
    getSelection()?.collapse(span?.firstChild ?? null, 1);
    span?.scrollIntoView({ block: "nearest" });
  }, share);
}

export const scenario: Scenario = async ({ origin, device }) => {
  // At 60 frames a second both fields would make the same frame, and hide what each costs.
  const { open } = await device({ args: ["--disable-frame-rate-limit", "--disable-gpu-vsync"] });
  const app = await open("about:blank");
  const { conversationIds } = await openNotebook(app, origin, { messages: 2_000, conversations: 20 });
  const draft = { conversationId: conversationIds[0] ?? "", text: TEXT, marksJson: serializeMarks(MARKS) };
  await app.evaluate((draft) => orvelline.db.drafts.upsertDraft(draft), draft);
  await app.goto(`${origin}/conversation/${draft.conversationId}`);
  await app
    .locator(`${FIELD} > span`)
    .nth(2 * MARKS.length)
    .waitFor({ state: "attached" });

  // The same element with the same spans, and no script behind it.
  const bare = await open("about:blank");
  await bare.setContent(
    await app.locator(FIELD).evaluate((field) => {
      const { font, width, height, padding } = getComputedStyle(field);
      const copy = field.cloneNode(true) as HTMLElement;
      Object.assign(copy.style, { font, width, height, padding, overflow: "auto", whiteSpace: "pre-wrap" });
      return `<!doctype html><style>* { box-sizing: border-box }</style>${copy.outerHTML}`;
    }),
  );

  await app.waitForTimeout(SETTLE_MS);
  const figures: Figure[] = [];
  for (const [place, share] of Object.entries({ "at the end": 1, "in the middle": 0.5 })) {
    for (const page of [app, bare]) await placeCaret(page, share);
    const took = await alternate(9, { app: () => typeWords(app), bare: () => typeWords(bare) });
    figures.push({
      scenario: `typing: key to frame ${place} of 5,000 characters with 100 marks`,
      value: took.app,
      baseline: took.bare,
      bound: { atMost: FRAME_MS },
    });
  }
  return figures;
};
