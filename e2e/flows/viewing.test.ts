/*
 * Follows attachments from the conversation into the viewer and back: photos, clips, PDFs and Word
 * files. Each test builds its own conversation, opens an attachment and works through the viewer's
 * controls, and the result is read from captions, counters and page text. Helpers wait for visible
 * text, so a step starts only once the one before has shown its effect. Two tests take something
 * away first, the server with the browser's cache or some newer built-in functions, and that has
 * to happen before the PDF is opened.
 */
import { readFileSync } from "node:fs";
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { pdfFile, wordFile, wordList, wordParagraph, wordStyle } from "@/testing/documents";
import { attachFile, clipFile, photoFile, sendAttachment } from "../../tools/sendAttachment.ts";
import { startApp, startWriting } from "../support/app.ts";
import { banner, button, screen } from "../support/screens.ts";
import { patchNewWorkers } from "../support/workers.ts";
import { chooseAction, message, write } from "../support/writing.ts";

/**
 * The text may be any part of the element's content, regardless of case, and the first match is
 * enough.
 */
const shows = (page: Page, testId: string, text: string) =>
  page.getByTestId(testId).filter({ hasText: text }).first().waitFor();

async function chooseInMenu(page: Page, name: string): Promise<void> {
  await page.getByTestId("viewer-more").click();
  await page.getByRole("menuitem", { name }).click();
}

/**
 * Returns only when the viewer has left the page, so that the next click reaches the conversation
 * beneath.
 */
async function closeViewer(page: Page): Promise<void> {
  await page.getByTestId("media-viewer-close").click();
  await page.getByTestId("media-viewer").waitFor({ state: "detached" });
}

it("a photo opens among the conversation's media, and its message is edited, answered and deleted there", async () => {
  const { page } = await startWriting();
  await sendAttachment(page, await clipFile(page), "A clip");
  await sendAttachment(page, await photoFile(page, 0), "The middle one");
  await sendAttachment(page, await photoFile(page, 90), "The newest");
  await message(page, "The newest").getByTestId("media-tile").click();
  // The viewer counts from the newest: the photo sent last is 1 of 3 and the clip sent first is 3
  // of 3.
  await shows(page, "media-viewer-count", "1 / 3");

  await shows(page, "viewer-caption", "The newest");
  // The menu keeps the entries that it opens with. The message's actions bring this button and some of those.
  await page.getByTestId("viewer-reply").waitFor();
  await chooseInMenu(page, "Edit caption");
  // The caret has to stand at the end of the existing caption for this to give "The newest of
  // all".
  await page.keyboard.type(" of all");
  await page.getByTestId("viewer-caption-field-submit").click();
  await shows(page, "viewer-caption", "The newest of all");
  await page.getByTestId("viewer-reply").click();
  await page.keyboard.type("An answer");
  await page.getByTestId("viewer-reply-field-submit").click();

  // The strip counts from zero, so 1 is the second newest item.
  await page.getByTestId("viewer-strip-1").click();
  await shows(page, "viewer-caption", "The middle one");
  await page.getByTestId("viewer-delete").click();
  await page.getByTestId("confirm-card-confirm").click();
  // With the second of three items deleted, the clip moves up from third to second place, and the
  // viewer stays open on it.
  await shows(page, "media-viewer-count", "2 / 2");
  // The video has come on screen, and plays to its end by itself.
  await page.waitForFunction(
    () => document.querySelector<HTMLVideoElement>("[data-testid=video-view]")?.ended,
  );

  // Back has to close the viewer and stay in the conversation, where the answer is now present and
  // the deleted photo's message is gone.
  await page.goBack();
  await page.getByTestId("media-viewer").waitFor({ state: "detached" });
  await page.getByText("An answer").first().waitFor();
  await message(page, "The middle one").waitFor({ state: "detached" });
});

it("a combined message is moved from its photo, also while its originals are shown", async () => {
  const { page } = await startWriting();
  await sendAttachment(page, await photoFile(page, 0), "One");
  await write(page, "Two");
  // Merging starts from "Two", and ticking "One" makes it the "Combine 2" of the button below.
  await chooseAction(page, "Two", "Organize", "Merge");
  await page.getByRole("checkbox", { name: /One/ }).press("Space");
  await button(page, "Combine 2").click();
  await button(page, "Combine messages").press("Enter");
  await page.getByTestId("merge-provenance").click();
  // Opens the photo from the list of originals, not from the combined message itself.
  await page.getByTestId("provenance-lifted").getByTestId("media-tile").click();
  // The reply button comes with the message's actions; a menu opened earlier could lack "Move".
  await page.getByTestId("viewer-reply").waitFor();
  await chooseInMenu(page, "Move");
  // One message is to be moved, although the photo came into it from one of two originals.
  await button(page, "Move 1").click();
  await page.getByTestId("move-destination-sheet").waitFor();
});

it("a clip that was recorded with transparency is cut", async () => {
  const { page } = await startWriting();
  await sendAttachment(page, await clipFile(page, 15));
  // Each click waits for its element, so the loop opens the clip first and then its editor.
  for (const testId of ["media-tile", "viewer-edit"]) await page.getByTestId(testId).click();
  await page.getByTestId("video-trim-handle-end").press("ArrowLeft");
  for (const testId of ["video-trim-save", "edit-result-update"]) await page.getByTestId(testId).click();
  await banner(page, "Video updated").waitFor();
});

it("without a server a PDF is searched, highlighted and quoted, and a Word file exported", async () => {
  const { page, device, server } = await startWriting(startApp());
  // Every fourth page differs: indexes 3, 7 and 11, which are pages 4, 8 and 12. That gives the
  // three hits counted below, the second of them on page 8.
  const pages = Array.from({ length: 12 }, (_, index) => [index % 4 === 3 ? "Harbour lights" : "Open sea"]);
  // Longer than what is shown of it.
  const log = "Wind. ".repeat(30_000);
  // A heading, a list item and a paragraph of 180,000 characters, each of which takes a different
  // form in the exported text.
  const word = wordFile(
    wordParagraph("Plan", wordStyle("Heading1")) + wordParagraph("Sail", wordList(0)) + wordParagraph(log),
  );
  await sendAttachment(page, { name: "Log.pdf", content: pdfFile(pages) });
  await sendAttachment(page, { name: "Plan.docx", content: word });
  // The service worker must control the page before the server goes, or nothing could answer the
  // requests that follow.
  await page.waitForFunction(() => navigator.serviceWorker.controller?.state === "activated");
  await server.stop();
  // Without the HTTP cache, files that the service worker hasn't stored can't turn up by luck.
  await (await device.context.newCDPSession(page)).send("Network.clearBrowserCache");
  const open = (name: string) => page.getByTestId("file-row").filter({ hasText: name }).click();

  await open("Plan.docx");
  await shows(page, "document-text", "- Sail");
  // The wait for the download starts together with the click; started afterwards, it could miss
  // the event.
  const [download] = await Promise.all([page.waitForEvent("download"), chooseInMenu(page, "Export text")]);
  // The export holds the entire paragraph, not just the part on show; only the space at its end is
  // dropped.
  expect(readFileSync(await download.path(), "utf8")).toBe(`# Plan\n- Sail\n\n${log.trimEnd()}`);
  await closeViewer(page);

  await open("Log.pdf");
  await shows(page, "pdf-page-indicator", "Page 1 of 12");
  await page.getByTestId("pdf-find").fill("harbour");
  await shows(page, "pdf-find-count", "1 of 3");
  await page.getByTestId("pdf-find-next").click();
  await shows(page, "pdf-find-count", "2 of 3");
  await shows(page, "pdf-page-indicator", "Page 8 of 12");

  // Extends the selection by one word from the caret, which makes it "Open" when the caret stands
  // at the start of "Open sea".
  async function withFirstWord(action: string): Promise<void> {
    await page.getByTestId("pdf-text-select-text").click();
    await page.getByTestId("text-selection-field").press("Shift+Control+ArrowRight");
    await page.getByTestId(`text-selection-${action}`).click();
  }
  // Matches a span that holds this word and nothing else, so the plain line "Open sea" doesn't
  // count as highlighted.
  const highlight = page.getByTestId("pdf-text-text").locator("span", { hasText: /^Open$/ });
  await page.getByTestId("pdf-mode-text").click();
  await withFirstWord("mark");
  await highlight.waitFor();
  // The server is still stopped, so both the app and the highlight have to come back from what the
  // browser keeps.
  await page.reload();
  await open("Log.pdf");
  await page.getByTestId("pdf-mode-text").click();
  await highlight.waitFor();

  await withFirstWord("derive");
  await page.getByTestId("derive-title").press("Enter");
  // The quote has become the text of a conversation, and the viewer has to give way to it.
  await screen(page, "conversation/[id]").getByText("Open", { exact: true }).first().waitFor();
  await page.getByTestId("media-viewer").waitFor({ state: "detached" });
});

it("a PDF is shown, searched and read where the browser lacks the functions of 2024", async () => {
  const { page, path } = await startWriting();
  await sendAttachment(page, { name: "Log.pdf", content: pdfFile([["Open sea"], ["Harbour lights"]]) });
  // Kept as source text because it has to run in two kinds of place, the page and its workers.
  const forget =
    "delete Promise.withResolvers; delete AbortSignal.any;" +
    "delete ArrayBuffer.prototype.transferToFixedLength; delete Response.prototype.bytes;";
  // An init script runs before the page's own scripts, but only from the next navigation on and
  // not inside workers. Hence the separate patch for workers and the fresh load that follows.
  await page.addInitScript(forget);
  await patchNewWorkers(page, forget);
  await page.goto(new URL(path, page.url()).href);

  await page.getByTestId("file-row").click();
  await shows(page, "pdf-view", "Open sea");
  // The library's own font has come, whose place another would take otherwise.
  await page.waitForFunction(() => [...document.fonts].some(({ family }) => family.startsWith("g_")));
  await page.getByTestId("pdf-find").fill("harbour");
  await shows(page, "pdf-find-count", "1 of 1");
  await page.getByTestId("pdf-mode-text").click();
  await shows(page, "pdf-text-text", "Harbour lights");
});

it("a finger moves a PDF that is wider than the screen, turns the page at its edge, and finds it again as it was", async () => {
  const { page } = await startWriting(startApp({ hasTouch: true, serviceWorkers: "block" }));
  // Both files are attached before the one send, so they travel in a single message and the viewer
  // can turn from one to the other.
  for (const name of ["First", "Second"]) {
    await attachFile(page, { name: `${name}.pdf`, content: pdfFile([[name], [name]]) });
  }
  await page.getByTestId("composer-send").click();
  await page.getByTestId("file-row").first().click();
  await shows(page, "pdf-view", "First");
  // The scroll width stands for the zoom: together the two numbers tell whether the page is found
  // at the same place and size.
  const place = () =>
    page.getByTestId("pdf-view").evaluate(({ scrollLeft, scrollWidth }) => [scrollLeft, scrollWidth]);
  const fingers = await page.context().newCDPSession(page);
  // Draws the finger 310 pixels to the left, from 350 to 40, at a constant height.
  async function dragLeft(): Promise<void> {
    for (const [type, x] of [
      ["touchStart", 350],
      ["touchMove", 300],
      ["touchMove", 150],
      ["touchMove", 40],
    ] as const) {
      await fingers.send("Input.dispatchTouchEvent", { type, touchPoints: [{ x, y: 450 }] });
    }
    await fingers.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  }

  await page.keyboard.press("+");
  await page.keyboard.press("+");
  await page.locator("[data-wide]").waitFor();
  const wayLeft = () =>
    page.getByTestId("pdf-view").evaluate((view) => view.scrollWidth - view.clientWidth - view.scrollLeft);
  // There must be some way left to scroll, or the first drag would already turn to the next file.
  expect(await wayLeft()).toBeGreaterThan(0);
  // The first drag may only use up the rest of the width. A later one, begun at the edge, turns
  // the page.
  await dragLeft();
  await expect.poll(wayLeft).toBe(0);
  await page.getByTestId("pdf-view").evaluate((view) => view.scrollTo(view.scrollLeft, 200));
  // Taken before the swipe, since it is what the return to the first file is measured against.
  const left = await place();
  // A browser that is busy, or still scrolls, may keep a finger to itself; one swipes again.
  const count = page.getByTestId("media-viewer-count");
  await expect.poll(() => dragLeft().then(() => count.textContent())).toBe("2 / 2");
  await shows(page, "pdf-view", "Second");
  await page.keyboard.press("ArrowLeft");
  await shows(page, "pdf-view", "First");
  // Polled, because the text can be on show before the zoom and the offset are restored.
  await expect.poll(place).toEqual(left);
});
