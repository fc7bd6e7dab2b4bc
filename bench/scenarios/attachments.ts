/*
 * Measures what attachments cost: an import against a bare copy, scrolling and swiping through
 * photos, and a start with many assets against one with none. The steps build on each other in one
 * page. The import leaves it on the files page, where the photos are planted; the notebook is then
 * filled with records that point to them, the scroll ends at the oldest messages, and the viewer
 * is opened from there. The start comes last, once the remaining assets have their directories,
 * and is compared with a second origin.
 */
import { randomBytes, randomUUID } from "node:crypto";
import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { watchList } from "@/testing/listWatch";
import { CACHE } from "../../tools/builds.ts";
import { whenOpen } from "../../tools/device.ts";
import { alternate, type Figure, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";
import { visit } from "../visits.ts";

const MESSAGES = 500;
const ATTACHMENTS = 5000;
/**
 * A limit for the loop, so that a list that never reaches its start fails instead of running on.
 */
const MOST_NOTCHES = 1500;
/**
 * The width of a planted thumbnail. The photos themselves are 2,000 wide, so a picture wider than
 * this is a full-size one.
 */
const THUMB_EDGE = 1280;
const PHOTOS_PASSED = 20;
const MOST_SWIPES = 100;

async function openFilesPage(page: Page, origin: string): Promise<void> {
  await page.goto(`${origin}/bench/pages/files.html`);
  await page.waitForFunction(() => globalThis.filesBench !== undefined);
}

async function importing(page: Page, origin: string): Promise<Figure[]> {
  const file = join(CACHE, "large-file");
  // Random bytes can't be compressed, so nothing on the way to the disk can make the file smaller.
  writeFileSync(file, randomBytes(50 * 1024 * 1024));
  await openFilesPage(page, origin);
  await page.getByLabel("Large file").setInputFiles(file);
  const { app, bare } = await alternate(25, {
    app: () => page.evaluate(() => filesBench.importMs()),
    bare: () => page.evaluate(() => filesBench.bareCopyMs()),
  });
  rmSync(file);
  // Covers the bare copies and the warm-up round too. It is 0 if the browser reported no long
  // task.
  const longest = await page.evaluate(() => filesBench.longestTask());
  return [
    {
      scenario: "attachments: importing 50 MiB, against a copy and its fingerprint",
      value: app,
      baseline: bare,
      bound: { ratio: 1.5 },
    },
    { scenario: "attachments: longest task of the page meanwhile", value: longest, bound: { atMost: 50 } },
  ];
}

/** Opens a notebook with a conversation of 500 messages, the last ids' photos in them, and answers its id. */
async function fill(page: Page, origin: string, ids: string[]): Promise<string> {
  await openNotebook(page, origin, { messages: 100, conversations: 2 });
  return page.evaluate(
    async ({ ids, messages }) => {
      const { db, Storage } = orvelline;
      Storage.setItemSync("orvelline.preferences.theme", "light");
      const photo = { kind: "image", mimeType: "image/jpeg", displayName: "a.jpg", sizeBytes: 1 } as const;
      const assets = await Promise.all(
        ids.map((id) =>
          db.assets.registerAsset({ ...photo, width: 2000, height: 1500, storageKey: `m-${id}` }),
        ),
      );
      const { id: conversationId } = await db.conversations.createConversation({ title: "Photos" });
      // The last ids are those whose photos have real files. With no ids this is empty, and the
      // messages are text alone.
      const shown = assets.slice(-messages).map(({ id }) => id);
      for (let n = 0; n < messages; n++) {
        // One to five photos in turn, overlapping between messages: message 0 gets photo 0,
        // message 4 gets photos 4 to 8. Near the end the slice runs out, so message 499 gets one.
        const assetIds = shown.slice(n, n + 1 + (n % 5));
        await db.sendMessage({
          conversationId,
          text: n % 2 && assetIds.length > 0 ? "" : `Note ${n}`,
          assetIds,
        });
      }
      return conversationId;
    },
    { ids, messages: MESSAGES },
  );
}

/** Milliseconds from the navigation until the home shows the conversation. */
async function start(page: Page, origin: string, conversationId: string): Promise<number> {
  // The first starts after a change of site take up to half as long again, whatever the notebook holds.
  for (let warmUp = 0; warmUp < 3; warmUp++) {
    await visit(page, origin);
    await whenOpen(page);
  }
  await visit(page, origin);
  const row = `[data-testid="row-avatar-${conversationId}"]`;
  // The wait ends on the first truthy value, so the time is taken in the page itself and leaves
  // out the way back to this process. `performance.now()` counts from the navigation.
  return (
    await page.waitForFunction((row) => (document.querySelector(row) ? performance.now() : 0), row)
  ).jsonValue();
}

/** Counts the pictures that the page loads from now on, thumbnails apart from the photos themselves. */
const countLoads = (page: Page) =>
  page.evaluateHandle((edge) => {
    const count = { small: 0, full: 0 };
    // `load` doesn't bubble, so only a capturing listener on the document hears it for each
    // picture.
    document.addEventListener(
      "load",
      ({ target }) =>
        target instanceof HTMLImageElement && count[target.naturalWidth > edge ? "full" : "small"]++,
      true,
    );
    return count;
  }, THUMB_EDGE);

async function scrolling(page: Page, origin: string, conversationId: string): Promise<Figure[]> {
  await page.goto(origin);
  const loads = await countLoads(await whenOpen(page));
  await page.getByTestId(`row-avatar-${conversationId}`).click({ force: true });
  // The wheel acts on what is under the pointer, so the pointer must be over the list first.
  await page.getByTestId("media-tile").last().hover();
  const watch = await page.getByTestId("timeline-list").evaluateHandle(watchList);
  const first = page.getByText("Note 0", { exact: true });
  // Looks for the first message at every tenth notch only, as each look is a round trip that would
  // slow the scroll.
  for (let notch = 0; notch % 10 > 0 || (await first.count()) === 0; notch++) {
    if (notch === MOST_NOTCHES) throw new Error("The first message doesn't arrive.");
    await page.mouse.wheel(0, -300);
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
  const [{ largestShift }, { small, full }] = [await watch.jsonValue(), await loads.jsonValue()];
  const scenario = "attachments: wheel through 500 messages with photos";
  return [
    { scenario: `${scenario}, largest shift`, value: largestShift, unit: "px", bound: { atMost: 1 } },
    { scenario: `${scenario}, full-size ones drawn`, value: full, unit: "photos", bound: { atMost: 0 } },
    { scenario: `${scenario}, thumbnails drawn`, value: small, unit: "photos" },
  ];
}

/** Pages through the viewer from the photo on screen, without a rest. */
async function swiping(page: Page): Promise<Figure> {
  await page.getByTestId("media-tile").first().click();
  const count = page.getByTestId("media-viewer-count");
  const pageNumber = async () => Number.parseInt((await count.textContent()) ?? "", 10);
  // The viewer opens at the photo that was clicked, and the number falls with each page turned.
  // Opened at 500, the loop would end at 480.
  const last = (await pageNumber()) - PHOTOS_PASSED;
  const loads = await countLoads(page);
  // A swipe that catches a page on its way may only bring it back.
  for (let swipe = 0; (await pageNumber()) > last; swipe++) {
    if (swipe === MOST_SWIPES) throw new Error("The pages don't turn.");
    // A drag to the right, which brings the photo before this one.
    await page.mouse.move(60, 400);
    await page.mouse.down();
    await page.mouse.move(330, 400, { steps: 5 });
    await page.mouse.up();
  }
  // So that what was asked for has arrived.
  await page.waitForTimeout(3000);
  const { full } = await loads.jsonValue();
  return {
    scenario: `attachments: swipe past ${PHOTOS_PASSED} photos, full-size ones loaded`,
    value: full,
    unit: "photos",
    bound: { atMost: 2 },
  };
}

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await (await device()).context.newPage();
  // Another site has private files of its own.
  const bareOrigin = `http://bare.localhost:${new URL(origin).port}`;
  const imports = await importing(page, origin);
  const ids = Array.from({ length: ATTACHMENTS }, () => randomUUID());
  // Only the last 500 of the 5,000 get real files, since no message shows the others. This needs
  // the files page, where the import has left the browser.
  await page.evaluate((ids) => filesBench.plantPhotos(ids), ids.slice(-MESSAGES));
  const withPhotos = await fill(page, origin, ids);
  const scrolled = await scrolling(page, origin, withPhotos);
  const swiped = await swiping(page);
  // Empty directories are quick to make and do for a start, but an open conversation would report them as damaged.
  await openFilesPage(page, origin);
  await page.evaluate((ids) => filesBench.plantDirectories(ids), ids.slice(0, -MESSAGES));
  const without = await fill(page, bareOrigin, []);
  // The names are those of a figure's fields, so that the result can be spread into one below.
  const starts = await alternate(7, {
    value: () => start(page, origin, withPhotos),
    baseline: () => start(page, bareOrigin, without),
  });
  return [
    ...imports,
    { scenario: "attachments: a start with 5,000, against none", ...starts, bound: { ratio: 1.1 } },
    ...scrolled,
    swiped,
  ];
};
