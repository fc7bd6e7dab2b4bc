/*
 * Sends photos from the composer under two strains: while they are still being copied, and across
 * reloads. The first test picks ten large files, sends at once and leaves the conversation, then
 * expects the photos under their caption and the next draft untouched. The second picks four,
 * pastes a fifth and sets a background, reloads before and after sending, and expects the tray,
 * the draft and then the grid to come back.
 */
import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { drawPhoto } from "../../src/testing/mediaFiles.ts";
import { photoFile } from "../../tools/sendAttachment.ts";
import { startWriting } from "../support/app.ts";
import { makeDirectory } from "../support/folders.ts";
import { button, goHome, row } from "../support/screens.ts";
import { field, message, send, type } from "../support/writing.ts";

it("sends photos that are still being copied with their caption, wherever one is by then", async () => {
  const directory = makeDirectory();
  onTestFinished(() => rmSync(directory, { recursive: true }));
  const { page } = await startWriting();
  const { content } = await photoFile(page, 20);
  // Each is another file, and large: what follows the end of a JPEG isn't drawn. They lie on the disk, because so much
  // takes a busy machine minutes to hand to the browser.
  const photos = Array.from({ length: 10 }, (_, index) => {
    const path = join(directory, `${index}.jpg`);
    // The index fills the 4,000,000 bytes behind the picture, so the ten files differ in content
    // though they show the same photo.
    writeFileSync(path, Buffer.concat([Buffer.from(content), Buffer.alloc(4_000_000, index)]));
    return path;
  });
  await type(page, "From the coast");
  await button(page, "Tools").click();
  // The wait is set up before the click, or the chooser's event could come while nobody listens.
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), button(page, "Photos").click()]);
  await chooser.setFiles(photos);
  // Sent without waiting for the tiles, so that the copying is still going on.
  await send(page);
  await type(page, "The next thought");
  await goHome(page);
  await row(page, "Untitled").click();

  // The grid counts the photos past the third: ten give +7 here, and the five of the next test
  // give +2.
  await message(page, "From the coast").getByTestId("attachment-grid").getByText("+7").waitFor();
  await expect.poll(() => field(page).textContent()).toBe("The next thought");
  expect(await page.getByTestId("tray-tile").count()).toBe(0);
});

it("keeps picked and pasted photos, a caption and a background over a reload, and sends a grid", async () => {
  const { page } = await startWriting();
  const tiles = page.getByTestId("tray-tile");
  const draw = (hue: number) => page.evaluateHandle(drawPhoto, { width: 1600, height: 1200, hue });
  const photos = await Promise.all(
    [0, 40, 80, 120].map(async (hue) => {
      // What evaluate returns has to be serialisable, so the bytes leave the page as plain numbers
      // and become a Buffer again outside it.
      const bytes = await (await draw(hue)).evaluate(async (blob) => [
        ...new Uint8Array(await blob.arrayBuffer()),
      ]);
      return { name: `${hue}.jpg`, mimeType: "image/jpeg", buffer: Buffer.from(bytes) };
    }),
  );

  await button(page, "Tools").click();
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), button(page, "Photos").click()]);
  await chooser.setFiles(photos);
  await tiles.nth(3).waitFor();
  await field(page).evaluate(
    (element, picture) => {
      const clipboardData = new DataTransfer();
      clipboardData.items.add(new File([picture], "image.jpg", { type: picture.type }));
      // A paste made by a script has no real clipboard behind it, so the event brings its own data
      // with the fifth photo.
      element.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
    },
    await draw(160),
  );
  await tiles.nth(4).waitFor();
  await type(page, "From the coast");

  await tiles.first().click({ button: "right" });
  await page.getByText("Set as background").click();
  await page.getByTestId("veil-70").click();
  await button(page, "Set as background").click();
  await page.getByTestId("background-sheet").waitFor({ state: "detached" });
  await page.reload();

  await tiles.nth(4).waitFor();
  const backdrop = page.getByTestId("chat-backdrop");
  await backdrop.locator("img").waitFor();
  // The veil of 70 chosen before the reload must come back as 0.7 in the style.
  expect(await backdrop.locator("div").getAttribute("style")).toContain("0.7");
  await expect.poll(() => field(page).textContent()).toBe("From the coast");
  await send(page);

  const grid = message(page, "From the coast").getByTestId("attachment-grid");
  await grid.getByText("+2").waitFor();
  // The reload waits until the tray has emptied, so that the count at the end tells whether sent
  // photos return to it.
  await tiles.first().waitFor({ state: "detached" });
  await page.reload();
  await grid.locator("img").nth(3).waitFor();
  expect(await tiles.count()).toBe(0);
});
