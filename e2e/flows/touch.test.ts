import type { Locator, Page } from "playwright-core";
import { expect, it } from "vitest";
import { startApp, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { field, message, type, write } from "../support/writing.ts";

const onPhone = () => startWriting(startApp({ hasTouch: true, isMobile: true, serviceWorkers: "block" }));

/** The taps of a row follow each other after 0.2 s by their own time stamps, however busy the machine is. */
async function tap(page: Page, control: Locator, times = 1): Promise<void> {
  const box = await control.boundingBox();
  if (!box) throw new Error("There is nothing to tap.");
  const place = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  const finger = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  for (let i = 0; i < times; i++) {
    const timestamp = start + i * 0.25;
    await finger.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [place], timestamp });
    const end = { touchPoints: [], timestamp: timestamp + 0.05 };
    await finger.send("Input.dispatchTouchEvent", { type: "touchEnd", ...end });
  }
}

it("a tap on Send while the list glides sends, and once; a double tap opens no keyboard", async () => {
  const { page } = await onPhone();
  const notes = Array.from({ length: 12 }, (_, index) => `Note ${index}\n\n\n\n`);
  for (const note of notes) await write(page, note);
  await type(page, "On the fly");

  const finger = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", y?: number) =>
    finger.send("Input.dispatchTouchEvent", { type, touchPoints: y === undefined ? [] : [{ x: 200, y }] });
  await touch("touchStart", 200);
  for (const y of [250, 300, 350, 400, 450]) await touch("touchMove", y);
  await touch("touchEnd");
  await tap(page, page.getByTestId("composer-send"));
  await message(page, "On the fly").waitFor();
  await expectConversation(page, [...notes.map((note) => note.trim()), "On the fly"]);

  await type(page, "With the keyboard closed");
  await field(page).blur();
  await tap(page, page.getByTestId("composer-send"), 2);
  await message(page, "With the keyboard closed").waitFor();
  expect(await field(page).and(page.locator(":focus")).count()).toBe(0);
});

it("the second tap of a double tap chooses nothing that has come under the finger", async () => {
  const { page } = await onPhone();
  await write(page, "Keep me");
  const tools = page.getByTestId("composer-tools-menu");
  await tap(page, page.getByTestId("composer-tools-trigger"), 2);
  await tools.waitFor({ state: "detached" });

  await message(page, "Keep me").getByText("Keep me").click({ button: "right" });
  await tap(page, page.getByRole("menuitem", { name: "Organize" }), 2);
  await page.getByRole("menuitem", { name: "Pin" }).waitFor();
  expect(await page.getByTestId("pinned-banner").count()).toBe(0);
});
