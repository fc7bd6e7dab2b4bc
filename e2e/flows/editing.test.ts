/*
 * Edits photos in a real browser and checks what reaches the conversation: one photo turned before
 * and after sending, two photos edited on the stage, and taps that follow fast touches. The first
 * two tests judge the outcome by the pixel sizes that sent reads from the page's own database, so
 * a quarter turn shows as 640×360 becoming 360×640. isUpright adds what the img element has
 * loaded, while the touch test goes by the state of the controls.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { attachFile, photoFile } from "../../tools/sendAttachment.ts";
import { startApp, startSite, startWriting } from "../support/app.ts";
import { press } from "../support/screens.ts";

/** The attachments of the conversation on screen, newest message first. */
const sent = (page: Page) =>
  page.evaluate(async () => {
    // The id is the last part of the address, so the conversation has to be open when this runs.
    const attached = await orvelline.db.assets.listConversationAssets(
      location.pathname.split("/").at(-1) ?? "",
    );
    return attached.map(({ asset }) => `${asset.width}×${asset.height}`).join(" ");
  });

/** Whether the page shows the one photo upright. It hears of a change a moment after the database. */
const isUpright = (page: Page) =>
  page
    .getByTestId("media-tile")
    .locator("img")
    .evaluate((image: HTMLImageElement) => image.naturalHeight > image.naturalWidth);

it("a photo is turned in the tray; once sent, its edit updates the message, is undone, or goes out as new", async () => {
  const { page } = await startWriting(startSite("instrumented"));
  // One quarter turn, from opening the crop tool to leaving the editor. Each run swaps width and
  // height, which the sizes below count on.
  const turn = [
    "media-editor-crop-toggle",
    "media-editor-rotate",
    "media-editor-crop-apply",
    "media-editor-done",
  ];
  await attachFile(page, await photoFile(page, 0));
  await press(page, "tray-tile");
  await page.getByTestId("media-editor-caption").fill("Upright");
  await press(page, ...turn, "composer-send");
  await page.getByText("Upright").first().waitFor();
  await expect.poll(() => sent(page)).toBe("360×640");

  await press(page, "media-tile", "viewer-edit");
  await page.getByTestId("media-editor-caption").fill("Sideways");
  await press(page, ...turn);
  await page.getByTestId("edit-result-sheet").waitFor();
  // Escape asks before it drops the edit, and Cancel leads back to the sheet, where the update can
  // still be chosen.
  await page.keyboard.press("Escape");
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await press(page, "edit-result-update");
  // The offer to undo stays while it is held.
  await page.getByTestId("undo-feedback").hover();
  // Held until both checks have passed, since they poll and could outlast the offer.
  await page.mouse.down();
  await page.getByText("Sideways").first().waitFor();
  await expect.poll(() => sent(page)).toBe("640×360");
  await expect.poll(() => isUpright(page)).toBe(false);
  await page.mouse.up();
  await page.getByRole("button", { name: "Undo photo update" }).click();
  await expect.poll(() => sent(page)).toBe("360×640");
  await expect.poll(() => isUpright(page)).toBe(true);

  // After the undo the photo stands at 360×640, so one more turn makes 640×360. It comes first as
  // the newer message, and the old one keeps its size.
  await press(page, "media-tile", "viewer-edit", ...turn, "edit-result-send-new", "composer-send");
  await expect.poll(() => sent(page)).toBe("640×360 360×640");
});

it("on the stage two edited photos go out as one message", async () => {
  const { page } = await startWriting(startSite("instrumented"));
  await page.evaluate(() => localStorage.setItem("orvelline.development.mediaStage", "on"));
  await attachFile(page, await photoFile(page, 0));
  await attachFile(page, await photoFile(page, 90));
  await page.getByTestId("tray-tile").nth(1).click();
  await press(page, "stage-tool-rotate");
  await page.mouse.move(60, 300);
  await page.mouse.down();
  await page.mouse.move(360, 300, { steps: 5 });
  await page.mouse.up();
  await press(page, "stage-tool-text");
  await page.getByTestId("stage-text-input").fill("Hello");
  await press(page, "stage-text-apply", "stage-send");
  await expect.poll(() => sent(page)).toBe("640×360 360×640");
});

it("a tap counts right after a quick stroke, and after a quick swipe between photos", async () => {
  const options = { build: "instrumented", hasTouch: true, serviceWorkers: "block" } as const;
  const { page, device } = await startWriting(startApp(options));
  const fingers = await device.context.newCDPSession(page);
  // Playwright's touchscreen only taps, so the finger's 160 pixels to the right go through the
  // DevTools protocol, with no pause between the moves.
  async function flick(): Promise<void> {
    for (const [index, x] of [100, 140, 180, 220, 260].entries()) {
      const type = index === 0 ? "touchStart" : "touchMove";
      await fingers.send("Input.dispatchTouchEvent", { type, touchPoints: [{ x, y: 400 }] });
    }
    await fingers.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  }

  for (const hue of [0, 90]) await attachFile(page, await photoFile(page, hue));
  await page.getByTestId("tray-tile").first().tap();
  await page.getByTestId("media-editor-draw").tap();
  // Each round picks another colour, so a swallowed tap can't hide behind a swatch that is already
  // pressed.
  for (const color of [3, 4, 5, 6, 7]) {
    const swatch = page.getByTestId(`media-editor-color-${color}`);
    await flick();
    await swatch.tap();
    await expect.poll(() => swatch.getAttribute("aria-pressed")).toBe("true");
  }
  await press(page, "media-editor-draw-cancel");
  await page.getByRole("button", { name: "Discard" }).tap();
  await press(page, "media-editor-cancel", "composer-send");

  const viewer = page.getByTestId("media-viewer-close");
  // A lost tap would leave the viewer open, and the wait for its end would fail.
  for (let visit = 0; visit < 5; visit++) {
    await page.getByTestId("media-tile").last().tap();
    await viewer.waitFor();
    await flick();
    await viewer.tap();
    await viewer.waitFor({ state: "detached" });
  }
});
