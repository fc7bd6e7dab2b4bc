/*
 * Drives the app in Firefox as a person would, in two flows that log their progress. The main one
 * is a single chain: later steps look for the messages, the photo and the unsent draft that
 * earlier ones left, so the order of the steps matters. Waiting is left to the helpers of Tab and
 * to until, which throw when the time runs out and so end the flow.
 */
import type { Browser } from "puppeteer-core";
import { drawPhoto } from "@/testing/mediaFiles";
import { byId, openTab, type Tab, until } from "./tab.ts";

/**
 * Matches only while the input isn't busy, so a wait on it is also a wait for the input to be
 * ready.
 */
const FIELD = `${byId("composer-input")}[aria-busy="false"]`;
const MESSAGE = `${byId("message-bubble")} p`;
const PHOTO_WIDTH = 1600;
const THUMBNAIL_WIDTH = 1280;
const JAPANESE = "明日は東京で会議があります";

async function type(tab: Tab, text: string): Promise<void> {
  // Keys go to whatever has the focus, so typing starts only once the field has it. Nothing is
  // clicked here: the caller must see to it that the field gets the focus.
  await tab.expectShown(`${FIELD}:focus`);
  await tab.page.keyboard.type(text);
}

async function send(tab: Tab): Promise<void> {
  await tab.click(byId("composer-send"));
  // An empty field shows that the text was taken. Without this wait the next text could be typed
  // behind the old one.
  await tab.expectTexts(FIELD, [""]);
}

async function chooseAction(tab: Tab, message: string, ...entries: string[]): Promise<void> {
  // The right button opens the menu, and the entries are then pressed in the order given, such as
  // “Write” and then “Reply”.
  await tab.click(MESSAGE, message, "right");
  for (const entry of entries) await tab.click('[role="menuitem"]', entry);
}

async function expectPicture({ page }: Tab, within: string, width: number): Promise<void> {
  // naturalWidth is the width of the picture itself, not its size on the page, and is 0 until it
  // has loaded. So it tells the 1280 wide thumbnail in a message from the 1600 wide photo in the
  // viewer.
  await until(
    `a picture ${width} wide in ${within}`,
    () => page.$eval(`${within} img:last-child`, (picture) => (picture as HTMLImageElement).naturalWidth),
    (found) => found === width,
  );
}

async function attachPhoto(tab: Tab): Promise<void> {
  // The system's chooser can't be driven, so it stays shut and its input is filled.
  await tab.page.evaluate("void (HTMLInputElement.prototype.click = () => {})");
  await tab.click(byId("composer-tools-trigger"));
  await tab.click(byId("composer-tools-tool-photos"));
  const photo = await tab.page.evaluateHandle(drawPhoto, { width: PHOTO_WIDTH, height: 1200, hue: 200 });
  const chooser = await tab.page.waitForSelector('input[type="file"]');
  await chooser?.evaluate((input, content) => {
    const picked = new DataTransfer();
    picked.items.add(new File([content], "Shed.jpg", { type: "image/jpeg" }));
    input.files = picked.files;
    // Setting the files from a script fires no event, so the page learns of the photo through this
    // one.
    input.dispatchEvent(new Event("change"));
  }, photo);
  await tab.expectShown(byId("tray-tile"));
}

/** First launch, writing, formatting, a reply, an edit, a photo, a reload, a search and a second tab. */
export async function runFlow(browser: Browser, origin: string): Promise<void> {
  const open = (address: string) => openTab(browser, address);
  const step = (name: string) => console.log(`  ${name}`);

  step("first launch");
  const tab = await open(origin);
  await tab.click(byId("intro-skip"));

  step("write and format");
  await type(tab, "Paint the *shed*");
  await send(tab);
  // The stars are formatting: the word between them gets a font weight of its own, and the message
  // later reads “Paint the shed”.
  await tab.expectTexts(`${MESSAGE} [style*="font-weight"]`, ["shed"]);
  const conversation = await tab.page.evaluate(() => location.href);
  await type(tab, JAPANESE);
  await send(tab);

  step("cut and paste a text that ends in a line break");
  await type(tab, "Buy brushes\n");
  await tab.expectTexts(FIELD, ["Buy brushes\n"]);
  await tab.shortcut("a");
  await tab.shortcut("x");
  await tab.expectTexts(FIELD, [""]);
  await tab.shortcut("v");
  await tab.expectTexts(FIELD, ["Buy brushes\n"]);
  await send(tab);

  step("reply");
  await chooseAction(tab, "Paint the", "Write", "Reply");
  await tab.expectShown(byId("relation-focus-list"));
  await type(tab, "Green");
  await send(tab);
  await tab.expectShown(MESSAGE, "Green");
  await tab.click(byId("thought-focus-close"));

  step("edit");
  await chooseAction(tab, "Buy brushes", "Write", "Edit");
  // The text was sent with a line break at its end, but comes back for editing without it, so “
  // today” joins the same line.
  await tab.expectTexts(`${byId("edit-message-bubble")} ${FIELD}`, ["Buy brushes"]);
  await type(tab, " today");
  await send(tab);
  await tab.expectShown(MESSAGE, "Buy brushes today");

  step("attach a photo");
  await attachPhoto(tab);
  await send(tab);
  await tab.click(byId("media-tile"));
  await expectPicture(tab, byId("zoomable-image"), PHOTO_WIDTH);
  await tab.click(byId("media-viewer-close"));

  step("reload");
  await tab.click(FIELD);
  await type(tab, "Not sent");
  await tab.expectTexts(FIELD, ["Not sent"]);
  // Loads the address taken after the first message again, while the draft is still unsent.
  await tab.page.goto(conversation);
  await tab.expectTexts(FIELD, ["Not sent"]);
  for (const text of ["Paint the shed", JAPANESE, "Buy brushes today"]) await tab.expectShown(MESSAGE, text);
  await expectPicture(tab, byId("media-tile"), THUMBNAIL_WIDTH);

  step("search");
  await tab.page.goto(`${origin}/search`);
  await tab.click('[role="searchbox"]');
  await tab.page.keyboard.type("東京");
  await tab.expectTexts(`${byId("search-result")} b`, ["東京"]);

  step("second tab");
  const second = await open(conversation);
  await second.click("button", "Use here");
  await second.expectShown(MESSAGE, "Buy brushes today");
  await second.expectTexts(FIELD, ["Not sent"]);
  await tab.expectShown("h1", "Orvelline is open elsewhere");
}

/** In a browser that gives random pixels for every canvas, no photo may be lost to them. */
export async function runHiddenPixelsFlow(browser: Browser, origin: string): Promise<void> {
  console.log("  keep photos where canvases can't be read");
  const tab = await openTab(browser, origin);
  await tab.click(byId("intro-skip"));
  await attachPhoto(tab);
  // At 1600 the tray shows the photo itself; a smaller picture made by way of a canvas would
  // consist of random pixels.
  await expectPicture(tab, byId("tray-tile"), PHOTO_WIDTH);
  await tab.click(byId("tray-tile"));
  await tab.click(byId("media-editor-crop-toggle"));
  await tab.click(byId("media-editor-rotate"));
  await tab.click(byId("media-editor-crop-apply"));
  await tab.click(byId("media-editor-done"));
  // A rotated photo would have to be read back from a canvas, so here the editor must report that
  // it failed rather than put noise in the photo's place.
  await tab.expectShown(byId("media-editor-failed"), "The original photo stays.");
}
