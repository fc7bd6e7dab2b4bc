/*
 * Measures how soon chosen photos appear in the composer's tray, against a bare copy of the same
 * files. One page draws the photos and does the copy; the other holds the app with a conversation
 * open. Each round makes new files, times the copy, then chooses them in the app and empties the
 * tray for the next round. The medians of the rounds become the figures.
 */
import { randomBytes } from "node:crypto";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { drawPhoto } from "@/testing/mediaFiles";
import { median, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";

const PHOTOS = 10;
const BYTES = 5 * 1024 * 1024;
const ROUNDS = 3;

/** Photos of 12 million pixels that no import has seen. What follows the end of a JPEG isn't drawn. */
async function takePhotos(page: Page, folder: string): Promise<string[]> {
  const drawn = await page.evaluateHandle(drawPhoto, { width: 4000, height: 3000 });
  // A blob can't be handed from the page to this process, so its bytes come over as a plain array
  // of numbers.
  const jpeg = Buffer.from(
    await drawn.evaluate(async (blob) => [...new Uint8Array(await blob.arrayBuffer())]),
  );
  return Array.from({ length: PHOTOS }, (_, index) => {
    const file = join(folder, `${index}.jpg`);
    // Random padding makes each file exactly 5 MiB and different from the others, though the
    // picture is the same. The drawn JPEG must be smaller than that, as a negative length throws.
    writeFileSync(file, Buffer.concat([jpeg, randomBytes(BYTES - jpeg.length)]));
    return file;
  });
}

/** Milliseconds from the choice until the tray shows the first and the last picture. Leaves the tray empty. */
async function choose(page: Page, files: string[]): Promise<{ first: number; last: number }> {
  // Set up before the choice, so that neither the change nor an early picture is missed. The
  // handle keeps the times and the promise in the page until they are read.
  const watch = await page.evaluateHandle((count) => {
    const times: number[] = [];
    let chosenAt = 0;
    document.addEventListener("change", () => (chosenAt = performance.now()), { capture: true, once: true });
    const all = new Promise<void>((resolve) => {
      document.addEventListener(
        "load",
        ({ target }) => {
          // Pictures elsewhere in the app load too and mustn't count.
          if (!(target as Element).closest('[data-testid="tray-tile"]')) return;
          // `push` answers the new length, so the tenth picture resolves the promise.
          if (times.push(performance.now() - chosenAt) === count) resolve();
        },
        { capture: true },
      );
    });
    return { times, all };
  }, PHOTOS);
  await page.getByTestId("composer-tools-trigger").click();
  // The wait for the chooser starts before the click that opens it; the other way round the event
  // could be missed.
  const [chooser] = await Promise.all([
    page.waitForEvent("filechooser"),
    page.getByTestId("composer-tools-tool-photos").click(),
  ]);
  await chooser.setFiles(files);
  const [first = 0, last = 0] = await watch.evaluate(async ({ times, all }) => {
    await all;
    // The times run from the change event. Pictures may load in another order than they were
    // chosen, so these are the earliest and the latest, not those of the first and last file.
    return [Math.min(...times), Math.max(...times)];
  });
  // An emptied tray is inert while it shrinks.
  const tiles = page.locator('[data-testid="tray-tile"]:not([inert] *)');
  // Counts anew after each removal, as the tiles that are left move up and the first is another
  // one.
  while ((await tiles.count()) > 0)
    await tiles.first().getByRole("button", { name: "Remove attachment" }).click();
  return { first, last };
}

export const scenario: Scenario = async ({ origin, device }) => {
  const { context } = await device();
  const [bare, page] = [await context.newPage(), await context.newPage()];
  await bare.goto(`${origin}/bench/pages/files.html`);
  await bare.waitForFunction(() => globalThis.filesBench !== undefined);
  const { conversationIds } = await openNotebook(page, origin, { messages: 100, conversations: 2 });
  await page.goto(`${origin}/conversation/${conversationIds[0]}`);
  const folder = mkdtempSync(join(tmpdir(), "orvelline-photos-"));
  const rounds: { first: number; last: number; copy: number }[] = [];
  // The first round only warms caches and compilers.
  for (let round = 0; round <= ROUNDS; round++) {
    // The same ten names are written over with new random bytes, so no round can profit from an
    // earlier import of equal content.
    const files = await takePhotos(bare, folder);
    await bare.getByLabel("Large file").setInputFiles(files);
    // The copy takes the ten files one after another, so the baseline of both figures is the time
    // for the whole choice.
    const copy = await bare.evaluate(() => filesBench.bareCopyMs());
    const shown = await choose(page, files);
    if (round > 0) rounds.push({ ...shown, copy });
  }
  rmSync(folder, { recursive: true });
  // Each median is taken by itself, so the three values may come from different rounds.
  const of = (name: "first" | "last" | "copy") => median(rounds.map((round) => round[name]));
  const scenario = `choosing ${PHOTOS} photos of 5 MB`;
  return [
    { scenario: `${scenario}: the first picture`, value: of("first"), baseline: of("copy") },
    {
      scenario: `${scenario}: the last picture`,
      value: of("last"),
      baseline: of("copy"),
      bound: { ratio: 3 },
    },
  ];
};
