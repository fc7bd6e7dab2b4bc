/*
 * Leads a new notebook through the guide in one long test, where each note sent or action taken
 * brings the next line to wait for. The steps build on each other: the first note is what gets
 * replied to, continued and pinned, and the title "Summer" finds its row later. At the end the
 * stored flags are turned back to reach the storage choice by the other way, the sheet.
 */
import { expect, it } from "vitest";
import { startSite } from "../support/app.ts";
import { row } from "../support/screens.ts";
import { carryOn, chooseAction, message, reply, write } from "../support/writing.ts";

it("guides from hello to the storage choice, repeating no line after a reload, and the sheet leads there too", async () => {
  const app = await startSite();
  const page = await app.open("/onboarding");
  const said = (words: string) => message(page, words).waitFor();
  const press = (testID: string) => page.getByTestId(testID).click();

  await said("Write any idea below");
  await write(page, "Learn to sail");
  await said("then Reply");
  await reply(page, "Learn to sail", "In June");
  await said("then Continue");

  // A start on the home finds its way back to the unfinished guide.
  await page.goto(app.server.origin);
  await carryOn(page, "Learn to sail", "and then cross to Corsica");
  await said("then Pin or Favorite");
  await chooseAction(page, "Keep what matters close", "Organize", "Pin");
  await page.getByTestId("customize-title").fill("Summer");
  await press("customize-save");
  await press("onboarding-later");

  await row(page, "Summer").click();
  await said("You’re all set");
  const lines = await page.getByTestId("message-canvas").allInnerTexts();
  // A Set drops duplicates, so three lines of which two are alike would give 2 against 3.
  expect(new Set(lines).size).toBe(lines.length);
  expect(await page.getByTestId("onboarding-guide").count()).toBe(0);

  // Changes storage alone; the load that follows starts the app with it.
  await page.evaluate(() => {
    localStorage.setItem("orvelline.onboarding.done", "0");
    localStorage.removeItem("orvelline.guide");
    localStorage.setItem("orvelline.onboarding.sheet", "1");
  });
  await page.goto(app.server.origin);
  await press("intro-storage");
  await press("onboarding-finish");
  await row(page, "Summer").click();
  // Null means the entry is gone, so a leftover "0" would fail too.
  expect(await page.evaluate(() => localStorage.getItem("orvelline.onboarding.sheet"))).toBeNull();
});
