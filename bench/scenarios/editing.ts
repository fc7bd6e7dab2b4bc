/*
 * Measures the longest script of a frame while a finger draws on a large photo, and while the
 * edited photo is saved. The photo is made in the page, attached as a file and opened in the
 * editor from its tray tile. The strokes follow one another on the same canvas and are applied
 * together, after the last one is measured. The save is measured once, from the press until the
 * editor is gone.
 */
import type { Page } from "playwright-core";
import { drawPhoto } from "@/testing/mediaFiles";
import { attachFile } from "../../tools/sendAttachment.ts";
import { traceFrames } from "../frames.ts";
import type { Scenario } from "../harness.ts";

const POINTS = 500;
/**
 * Must be odd, so that the sorted strokes have a middle one: with 3 it is at index 1.
 */
const RUNS = 3;

async function longestScript(page: Page, action: () => Promise<unknown>): Promise<number> {
  const frames = await traceFrames(page, "editing", async () => {
    // The mark bears the name given to `traceFrames` and is set inside the traced action, ahead of
    // the work itself.
    await page.evaluate(() => performance.mark("editing"));
    await action();
  });
  return Math.max(...frames.map(({ script }) => script));
}

async function scribble(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  // From step 0 to step 499, x runs from 40 to about 339 while y swings between 320 and 480. The
  // touch start is itself one of the 500 points.
  const touch = (type: "touchStart" | "touchMove", step: number) =>
    session.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: [{ x: 40 + 0.6 * step, y: 400 + 80 * Math.sin(step / 3) }],
    });
  await touch("touchStart", 0);
  for (let step = 1; step < POINTS; step++) await touch("touchMove", step);
  await session.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  await session.detach();
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device({ hasTouch: true })).open(origin);
  await page.getByTestId("intro-skip").click();
  const photo = await page.evaluateHandle(drawPhoto, { width: 4000, height: 3000 });
  // A blob can't leave the page as it is, so its bytes travel as a plain array of numbers and are
  // packed again in Node.
  const bytes = await photo.evaluate(async (blob) => [...new Uint8Array(await blob.arrayBuffer())]);
  await attachFile(page, { name: "Photo.jpg", content: Uint8Array.from(bytes), mediaType: "image/jpeg" });
  await page.getByTestId("tray-tile").click();
  await page.getByTestId("media-editor-draw").click();
  await page.getByTestId("media-editor-canvas").waitFor();

  const strokes: number[] = [];
  for (let run = 0; run < RUNS; run++) strokes.push(await longestScript(page, () => scribble(page)));
  await page.getByTestId("media-editor-draw-apply").click();
  const saving = await longestScript(page, async () => {
    await page.getByTestId("media-editor-done").click();
    await page.getByTestId("media-editor").waitFor({ state: "detached" });
  });
  return [
    {
      scenario: "editing: the longest frame's script in a stroke of 500 points",
      value: strokes.sort((a, b) => a - b)[(RUNS - 1) / 2] ?? 0,
      bound: { atMost: 16 },
    },
    { scenario: "editing: the longest frame's script while saving", value: saving, bound: { atMost: 50 } },
  ];
};
