/*
 * Leads an app that was never opened through one chain of steps, so the conversation written here
 * is also the one that is deleted and then cleared from the Recycle Bin. The storage page at the
 * end is loaded by its address instead. `firstLaunch` keeps `walk` from filling the notebook,
 * which would also mark the intro as done.
 */
import { field, write } from "../support/writing.ts";
import { type Walker, walk } from "./walker.ts";

/** The intro, the first conversation, the home once that conversation is deleted, and the storage choice. */
async function walkFirstLaunch({ page, find, press, stop, screen, leave }: Walker): Promise<void> {
  await stop("intro, scene 1", screen("intro"));
  for (let scene = 2; scene <= 6; scene += 1) {
    // The button belongs to the scene before: at `scene` 6 the walk is still on the fifth, where
    // "Decide later" leads on to the sixth.
    await press("button", scene === 6 ? "Decide later" : "Next");
    await stop(`intro, scene ${scene}`, page.getByTestId(/^intro-(next|folder|start)$/));
  }
  await page.getByTestId("intro-start").click();
  await stop("first conversation", field(page));
  await write(page, "Book the night train");
  await stop("first message", field(page));

  await press("button", "Conversation options");
  await stop("conversation's menu", find("dialog"));
  await press("menuitem", "Move to Recycle Bin");
  await stop("alert", find("alertdialog"));
  await press("button", "Move to Recycle Bin");
  await page.getByTestId("conversation-screen").waitFor({ state: "detached" });
  await stop("empty home", screen("index"));

  await press("button", "Filter conversations");
  await press("menuitem", "Recycle Bin");
  await press("button", "Clear all");
  await stop("alert over a sheet", find("alertdialog"));
  await find("alertdialog").getByRole("button").last().click();
  await page.getByTestId("trash-empty-state").waitFor();
  await stop("empty Recycle Bin", find("button", "Clear all"));
  await leave("empty Recycle Bin", find("button", "Filter conversations"));

  await page.goto(new URL("/onboarding-storage", page.url()).href);
  await stop("storage choice", screen("onboarding-storage"));
}

walk("the first launch", walkFirstLaunch, { firstLaunch: true });
