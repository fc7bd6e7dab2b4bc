/*
 * Measures saving a notebook to a folder on disk: the first save after a start, with and without
 * attachments, what a later save rewrites, and how far a running save delays Send. A save is set
 * off by faked page events, and its end is seen by a change of the time kept in `localStorage`.
 * The comparison of attachments runs first, on two sites and a page of its own. The rest shares
 * one page and one folder, where the first full save must come before the later ones are compared
 * with it.
 */
import { rmSync, statSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { FAMILY_TITLE, NAMED_FUNCTIONS, writeEverything } from "../../e2e/support/copies.ts";
import { FOLDERS_ALLOWED, filesIn, makeDirectory, willPick } from "../../e2e/support/folders.ts";
import { row } from "../../e2e/support/screens.ts";
import { field } from "../../e2e/support/writing.ts";
import { whenOpen } from "../../tools/device.ts";
import { alternate, type Figure, median, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";
import { pressSend } from "../sending.ts";
import { visit } from "../visits.ts";

const SIZE = { messages: 50_000, conversations: 1_000 };
const REST_MS = 500;
/** From the reading of the rows to the writing of the files. */
const MOMENTS_IN_A_SAVE_MS = [30, 250, 500, 900, 1500];

/**
 * Null as long as nothing has been saved. Only a change of this value matters here, not the time
 * in it.
 */
const lastSaved = (page: Page) => page.evaluate(() => localStorage.getItem("orvelline.storage.lastSavedMs"));

/** Starts the save that is due, as leaving the app and coming back does. The answer waits for its end. */
async function startSave(page: Page): Promise<() => Promise<unknown>> {
  // Read before the events go out: a quick save could otherwise be over already, and the wait for
  // a change would run into its timeout.
  const before = await lastSaved(page);
  await page.evaluate(() => {
    for (const type of ["pagehide", "pageshow"]) window.dispatchEvent(new PageTransitionEvent(type));
  });
  // Handed back as a function, because a promise returned from an async function would be awaited
  // along with it, and the caller could do nothing during the save. At a poll each 50 ms, the end
  // is noticed up to about that much late.
  return () =>
    page.waitForFunction((time) => localStorage.getItem("orvelline.storage.lastSavedMs") !== time, before, {
      polling: 50,
      timeout: 120_000,
    });
}

/**
 * Compared before and after a save, this shows files that are new or written again, but not those
 * that were removed.
 */
function changeTimes(root: string): Map<string, number> {
  return new Map(filesIn(root).map((path) => [path, statSync(join(root, path)).mtimeMs]));
}

/** From the intro's folder scene until the notebook is saved to this directory. */
async function connect(page: Page, origin: string, directory: string): Promise<number> {
  await page.goto(`${origin}/onboarding-storage`);
  await page.getByTestId("onboarding-choice-local").waitFor();
  // The answer to the folder picker is set up before the press that opens it.
  await willPick(page, directory);
  const begun = performance.now();
  await page.getByTestId("onboarding-choice-local").click();
  await page.getByText("Selected").waitFor({ timeout: 600_000 });
  return performance.now() - begun;
}

/** How long a note takes into the copy that is written first after a start. */
async function firstNote(page: Page, origin: string): Promise<number> {
  await visit(page, origin);
  await whenOpen(page);
  await page.evaluate(async () => {
    const { id: conversationId } = await orvelline.db.conversations.createConversation({});
    await orvelline.db.sendMessage({ conversationId, text: "A thought" });
  });
  // The clock starts after the note is in the database, so only the save is timed.
  const begun = performance.now();
  await (await startSave(page))();
  return performance.now() - begun;
}

async function shortVisits(page: Page, origin: string): Promise<Figure> {
  const directories = [makeDirectory(), makeDirectory()] as const;
  // Each site has a notebook of its own.
  const [without, withPhotos] = ["without", "with"].map(
    (name) => `http://${name}.localhost:${new URL(origin).port}`,
  ) as [string, string];
  await openNotebook(page, without, SIZE);
  await connect(page, without, directories[0]);
  await openNotebook(page, withPhotos, { ...SIZE, attachments: 5000 });
  const ids = await page.evaluate(async (): Promise<string[]> => {
    const { file } = await orvelline.db.portable.exportSnapshotFile();
    return JSON.parse(await file.text()).tables.assets.map(({ id }: { id: string }) => id);
  });
  // A page of the same site as the notebook, since storage is kept apart by origin. The photos are
  // planted for the asset ids of that notebook, and before it is connected, so that the first full
  // copy already includes them.
  await page.goto(`${withPhotos}/bench/pages/files.html`);
  await page.waitForFunction(() => globalThis.filesBench !== undefined);
  await page.evaluate((ids) => {
    const size = { width: 40, height: 30 };
    return filesBench.plantPhotos(ids, size, size);
  }, ids);
  await connect(page, withPhotos, directories[1]);
  // The entries are named after the fields of a figure, so the medians can be spread into it
  // below.
  const notes = await alternate(3, {
    value: () => firstNote(page, withPhotos),
    baseline: () => firstNote(page, without),
  });
  await page.close();
  for (const directory of directories) rmSync(directory, { recursive: true, force: true, maxRetries: 5 });
  return {
    scenario: "folder copy: the first save after a start with 5,000 attachments, against none",
    ...notes,
    bound: { ratio: 1.5 },
  };
}

export const scenario: Scenario = async ({ origin, device }) => {
  const { context, open } = await device(FOLDERS_ALLOWED);
  await context.addInitScript(NAMED_FUNCTIONS);
  const visits = await shortVisits(await open(origin), origin);
  const page = await open(origin);
  const [shown] = (await openNotebook(page, origin, SIZE)).conversationIds;
  await page.evaluate(writeEverything, FAMILY_TITLE);
  const directory = makeDirectory();
  const firstSave = await connect(page, origin, directory);
  await page.getByTestId("onboarding-finish").click();
  const title = await page.evaluate(
    async (id) => (await orvelline.db.conversations.getConversation(id ?? ""))?.title,
    shown,
  );
  // Brings the conversation to the top of the list, where its row can be pressed, and is also the
  // one message that the next save has to write.
  await page.evaluate(
    (conversationId = "") => orvelline.db.sendMessage({ conversationId, text: "To the top" }),
    shown,
  );
  await row(page, title ?? "")
    .first()
    .click();
  await page.getByTestId("message-canvas").last().waitFor();
  await field(page).click();

  let count = 0;
  async function typeNext(): Promise<string> {
    const text = `A thought worth keeping, the ${++count}th.`;
    // The text goes in at once, and the pause lets the page settle before anything is timed. The
    // running number keeps the texts apart.
    await page.keyboard.insertText(text);
    await page.waitForTimeout(REST_MS);
    return text;
  }

  const before = changeTimes(directory);
  const begun = performance.now();
  await (await startSave(page))();
  const nextSave = performance.now() - begun;
  // A new file has no earlier time, so it counts as written too.
  const written = [...changeTimes(directory)].filter(([path, time]) => before.get(path) !== time);
  const writtenIn = (part: RegExp) => written.filter(([path]) => part.test(path)).length;

  const longTasks = await page.evaluateHandle(() => {
    // The observer goes on filling this array in the page, and the handle lets later calls read
    // it. The leading 0 stands for a save without long tasks: `splice(1)` keeps it, and `Math.max`
    // never meets an empty list.
    const durations = [0];
    new PerformanceObserver((list) =>
      durations.push(...list.getEntries().map((task) => task.duration)),
    ).observe({ type: "longtask" });
    return durations;
  });
  const [quiet, saving, longest]: [number[], number[], number[]] = [[], [], []];
  for (const moment of MOMENTS_IN_A_SAVE_MS) {
    // A Send at rest comes first in each round, as the baseline. It also leaves a change for the
    // save that follows.
    quiet.push(await pressSend(page, await typeNext()));
    // Typed before the save starts, so that the 500 ms pause doesn't use up the save. With a
    // moment of 30, Send is pressed about 30 ms after the events, not 530.
    const text = await typeNext();
    await longTasks.evaluate((durations) => durations.splice(1));
    const ended = await startSave(page);
    await page.waitForTimeout(moment);
    saving.push(await pressSend(page, text));
    // The save must be over before the next round, or its quiet Send would fall into it. The
    // longest task is read only then, so that it covers the whole save.
    await ended();
    longest.push(await longTasks.evaluate((durations) => Math.max(...durations)));
  }
  await page.close();
  rmSync(directory, { recursive: true, force: true, maxRetries: 5 });

  // Both Send figures have the same baseline and room: with a quiet median of 40 ms, the limit is
  // 140 ms, for the median and for the slowest of the five.
  const during = { baseline: median(quiet), bound: { extra: 100 } };
  return [
    visits,
    { scenario: "folder copy: Send during a save", value: median(saving), ...during },
    { scenario: "folder copy: Send at a save's worst moment", value: Math.max(...saving), ...during },
    {
      scenario: "folder copy: a save's longest task on the page, if over 50 ms",
      value: median(longest),
      bound: { atMost: 50 },
    },
    {
      scenario: "folder copy: the save after one message, against the first",
      value: nextSave,
      baseline: firstSave,
    },
    {
      scenario: "folder copy: conversation files that it writes",
      value: writtenIn(/\.md$/),
      unit: "files",
      bound: { atMost: 1 },
    },
    {
      scenario: "folder copy: payloads and receipts that it writes",
      value: writtenIn(/attachments/i),
      unit: "files",
      bound: { atMost: 0 },
    },
  ];
};
