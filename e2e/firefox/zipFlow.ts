import { deepStrictEqual } from "node:assert";
import { readdirSync, statSync } from "node:fs";
import { join } from "node:path";
import type { Browser } from "puppeteer-core";
import { FAMILY_TITLE, NAMED_FUNCTIONS, readEverything, writeEverything } from "../support/copies.ts";
import { byId, openTab, type Tab, until } from "./tab.ts";

async function contentOf({ page }: Tab) {
  await page.evaluate(NAMED_FUNCTIONS);
  return page.evaluate(readEverything);
}

/** Saves a notebook as a zip, and restores it on another site of the instrumented build. */
export async function runZipFlow(browser: Browser, port: number, downloads: string): Promise<void> {
  console.log("  save a zip");
  const home = `http://old.localhost:${port}/`;
  const old = await openTab(browser, home);
  await old.click(byId("intro-skip"));
  await old.expectShown(byId("composer-input"));
  await old.page.evaluate(NAMED_FUNCTIONS);
  await old.page.evaluate(writeEverything, FAMILY_TITLE);
  await old.page.goto(home);
  await old.click(byId("open-profile-sidebar"));
  await old.click(byId("profile-section-storage"));
  await old.page.$eval(byId("storage-save-now"), (button) => button.scrollIntoView({ block: "center" }));
  await old.click(byId("storage-save-now"));
  await old.expectShown(byId("storage-message"), "The download was started.");
  // Until the download has ended, the file of that name is empty.
  const [zip = ""] = await until(
    "the zip",
    async () => readdirSync(downloads).map((name) => join(downloads, name)),
    (files) => files.some((file) => file.endsWith(".zip") && statSync(file).size > 0) && files.length === 1,
  );
  const saved = await contentOf(old);

  console.log("  restore it");
  const tab = await openTab(browser, `http://new.localhost:${port}/`);
  for (let scene = 1; scene < 5; scene++) await tab.click(byId("intro-next"));
  // The system's chooser can't be driven, so it stays shut and its input is filled.
  await tab.page.evaluate("void (HTMLInputElement.prototype.click = () => {})");
  await tab.click(byId("intro-restore"));
  await (await tab.page.waitForSelector('input[type="file"]'))?.uploadFile(zip);
  await tab.click('[role="alertdialog"] button', "Restore");
  await tab.expectShown(byId("home-conversation-list"), FAMILY_TITLE);
  deepStrictEqual(await contentOf(tab), saved);
}
