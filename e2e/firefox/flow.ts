import type { Browser } from "puppeteer-core";
import { byId, openTab, type Tab } from "./tab.ts";

const FIELD = `${byId("composer-input")}[aria-readonly="false"]`;
const MESSAGE = `${byId("message-bubble")} p`;
const JAPANESE = "明日は東京で会議があります";

async function type(tab: Tab, text: string): Promise<void> {
  await tab.expectShown(`${FIELD}:focus`);
  await tab.page.keyboard.type(text);
}

async function send(tab: Tab): Promise<void> {
  await tab.click(byId("composer-send"));
  await tab.expectTexts(FIELD, [""]);
}

async function chooseAction(tab: Tab, message: string, ...entries: string[]): Promise<void> {
  await tab.click(MESSAGE, message, "right");
  for (const entry of entries) await tab.click('[role="menuitem"]', entry);
}

/** First launch, writing, formatting, a reply, an edit, a reload, a search and a second tab. */
export async function runFlow(browser: Browser, origin: string): Promise<void> {
  const open = (address: string) => openTab(browser, address);
  const step = (name: string) => console.log(`  ${name}`);

  step("first launch");
  const tab = await open(origin);
  await tab.click(byId("intro-skip"));

  step("write and format");
  await type(tab, "Paint the *shed*");
  await send(tab);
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
  await tab.expectTexts(`${byId("edit-message-bubble")} ${FIELD}`, ["Buy brushes"]);
  await type(tab, " today");
  await send(tab);
  await tab.expectShown(MESSAGE, "Buy brushes today");

  step("reload");
  await tab.click(FIELD);
  await type(tab, "Not sent");
  await tab.expectTexts(FIELD, ["Not sent"]);
  await tab.page.goto(conversation);
  await tab.expectTexts(FIELD, ["Not sent"]);
  for (const text of ["Paint the shed", JAPANESE, "Buy brushes today"]) await tab.expectShown(MESSAGE, text);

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
