/*
 * Fills one notebook with messages, a photo and a file, puts them in order, and looks for all of
 * it twice: where it was written, and in a second app restored from a saved folder. The directory
 * is all that the test hands from the first app to the second. findEverything runs unchanged on
 * both, so whatever it checks has to survive the copy. The helpers depend on their order:
 * writeAndAttach needs Lisbon open, organize works on its messages and ends at the home, and
 * findEverything starts there.
 */
import { rmSync } from "node:fs";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { attachFile, photoFile, sendAttachment } from "../../tools/sendAttachment.ts";
import { startApp } from "../support/app.ts";
import { confirmRestore, openStoragePanel } from "../support/copies.ts";
import { expectConversation } from "../support/expectations.ts";
import { FOLDERS_ALLOWED, makeDirectory, willPick } from "../support/folders.ts";
import {
  button,
  chooseForRow,
  exportAs,
  goHome,
  press,
  row,
  screen,
  turnPhoto,
  writeConversation,
} from "../support/screens.ts";
import { chooseAction, field, goThroughIntro, message, write } from "../support/writing.ts";

/** Twice that of the other flows: on a machine under full load it takes minutes. */
const TIME_LIMIT_MS = 600_000;
/**
 * The name is looked for on the favorite's button, the content in the opened file.
 */
const LIST = { name: "Packing.txt", content: "Socks, a map and the grey jumper" };
/**
 * In the order of the exported text. The merged message comes last, although its first part was
 * written before "What to take".
 */
const LISBON = ["Lisbon in April", "What to take", "Book the night train"];

async function writeAndAttach(page: Page): Promise<void> {
  for (const text of ["Book the night train", "Ask for a window seat", "Sow the dill"])
    await write(page, text);
  await attachFile(page, await photoFile(page, 30));
  await turnPhoto(page);
  await page.getByTestId("media-editor-caption").fill("The tram at dusk");
  await press(page, "media-editor-done", "composer-send");
  // The photo has to leave the tray first, so that the list goes out in a message of its own.
  await page.getByTestId("tray-tile").waitFor({ state: "detached" });
  await sendAttachment(page, LIST, "What to take");
}

async function organize(page: Page): Promise<void> {
  await chooseAction(page, "Book the night train", "Organize", "Merge");
  // The merge starts with the chosen message already picked, so ticking one more makes the 2 on
  // the button.
  await page.getByRole("checkbox", { name: /window seat/ }).press("Space");
  await button(page, "Combine 2").click();
  await button(page, "Combine messages").press("Enter");
  await page.getByTestId("merge-provenance").waitFor();

  // Written in Lisbon on purpose: from here on it has to turn up in Garden and nowhere in Lisbon's
  // export.
  await chooseAction(page, "Sow the dill", "Organize", "Move");
  await button(page, "Move 1").click();
  await page.getByTestId("destination-row").filter({ hasText: "Garden" }).click();
  await page.getByTestId("move-destination-sheet").waitFor({ state: "detached" });
  await chooseAction(page, "What to take", "Organize", "Favorite");
  await goHome(page);

  await chooseForRow(page, "Lisbon", "Tags");
  await page.getByTestId("tag-name").fill("Journeys");
  await press(page, "tag-create");
  await page.getByTestId("tag-sheet").waitFor({ state: "detached" });
}

/** From the home and back to it. */
async function findEverything(page: Page): Promise<void> {
  await row(page, "Journeys").waitFor();
  await row(page, "Garden").click();
  await expectConversation(page, ["Water the beans", "Sow the dill"]);
  await goHome(page);

  await row(page, "Lisbon").click();
  await message(page, "What to take").waitFor();
  await page.getByRole("button", { name: /^Favorite: .*Packing/ }).waitFor();
  await message(page, "The tram at dusk").waitFor();
  const photo = page.getByTestId("media-tile").locator("img");
  await expect
    .poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalHeight > image.naturalWidth))
    .toBe(true);
  await press(page, "file-row");
  await page.getByText(LIST.content).waitFor();
  await page.keyboard.press("Escape");
  await press(page, "merge-provenance");
  // The merged message still knows both messages it was made from.
  await expect.poll(() => page.getByTestId(/^provenance-source/).count()).toBe(2);
  await press(page, "provenance-close");
  await goHome(page);

  await chooseForRow(page, "Lisbon", "Share");
  const { content } = await exportAs(page, "Text");
  // The s flag lets the dots cross line breaks, so the three texts may lie any distance apart but
  // must keep their order.
  expect(content).toMatch(new RegExp(LISBON.join(".*"), "s"));
  expect(content).not.toContain("dill");

  await page.getByTestId("home-search-input").fill("dill");
  await page.getByRole("button", { name: /^Message in Garden/ }).waitFor();
  // Loading the page anew clears the search and leaves the home as it was found.
  await page.goto(page.url());
}

it("all that was written, attached and put in order is found again, also in a new profile after a restore", {
  timeout: TIME_LIMIT_MS,
}, async () => {
  const directory = makeDirectory();
  // Registered before the app starts, because such hooks run in reverse order: the directory goes
  // once the app has ended.
  onTestFinished(() => rmSync(directory, { recursive: true, force: true }));
  const page = await (await startApp(FOLDERS_ALLOWED)).open();
  await goThroughIntro(page);
  await write(page, "The first thought");
  await goHome(page);
  await writeConversation(page, "Garden", "Water the beans");
  await writeConversation(page, "Lisbon", "Lisbon in April");
  await row(page, "Lisbon").click();
  await field(page).waitFor();
  await writeAndAttach(page);
  await organize(page);
  await findEverything(page);

  await openStoragePanel(page);
  // The answer to the folder picker has to be in place before the press that opens it.
  await willPick(page, directory);
  await press(page, "storage-create");
  await page
    .getByTestId("storage-status")
    .getByText(/^Last saved/)
    .waitFor();
  await page.close();

  const next = await (await startApp(FOLDERS_ALLOWED)).open();
  // Four clicks lead from the first scene to the one that asks for a folder.
  await next.getByTestId("intro-next").click({ clickCount: 4 });
  await willPick(next, directory);
  await press(next, "intro-folder");
  await confirmRestore(next);
  await screen(next, "index").getByText("The first thought").waitFor();
  await findEverything(next);
});
