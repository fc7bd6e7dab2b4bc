/*
 * Drives a phone-sized touch page with raw touch events sent over the DevTools protocol, and
 * checks how taps, double taps and flicks are told apart. The two helpers measure a control once,
 * then send events at fixed coordinates with computed time stamps, so the page sees the same
 * gesture speed on a slow machine. Each test starts its own app and reads the outcome from the
 * page: messages sent, menus open or gone, scroll offsets. Positive outcomes are waited for before
 * an absence is asserted, since an absence alone would also hold too early.
 */
import type { Locator, Page } from "playwright-core";
import { expect, it } from "vitest";
import { startApp, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { button, goHome } from "../support/screens.ts";
import { field, message, send, type, write } from "../support/writing.ts";

const onPhone = () => startWriting(startApp({ hasTouch: true, isMobile: true, serviceWorkers: "block" }));

/** The taps of a row follow each other after 0.2 s by their own time stamps, however busy the machine is. */
async function tap(page: Page, control: Locator, times = 1): Promise<void> {
  // Measured once, before the first touch: later taps of the row land on the same spot even when
  // the control has moved or something else has come there.
  const box = await control.boundingBox();
  if (!box) throw new Error("There is nothing to tap.");
  const place = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  const finger = await page.context().newCDPSession(page);
  // The protocol counts time stamps in seconds, Date.now() in milliseconds.
  const start = Date.now() / 1000;
  for (let i = 0; i < times; i++) {
    // For two taps the touches start at 0 and 0.25 s and each lasts 0.05 s, which leaves 0.2 s
    // between lifting and touching again.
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
  // The finger goes down 250 pixels and lifts without a pause, so the list is still gliding when
  // the next tap comes. Waiting for anything in between would defeat the test.
  for (const y of [250, 300, 350, 400, 450]) await touch("touchMove", y);
  await touch("touchEnd");
  await tap(page, page.getByTestId("composer-send"));
  await message(page, "On the fly").waitFor();
  // The whole conversation is compared, so a second copy of the last message would fail here.
  await expectConversation(page, [...notes.map((note) => note.trim()), "On the fly"]);

  await type(page, "With the keyboard closed");
  await field(page).blur();
  await tap(page, page.getByTestId("composer-send"), 2);
  await message(page, "With the keyboard closed").waitFor();
  // Counts the field only if it has the focus, which is what would bring up the keyboard.
  expect(await field(page).and(page.locator(":focus")).count()).toBe(0);
});

it("the second tap of a double tap chooses nothing that has come under the finger", async () => {
  const { page } = await onPhone();
  await write(page, "Keep me");
  const tools = page.getByTestId("composer-tools-menu");
  await tap(page, page.getByTestId("composer-tools-trigger"), 2);
  await tools.waitFor({ state: "detached" });

  await message(page, "Keep me").getByText("Keep me").click({ button: "right" });
  // The first tap opens the submenu, and the second falls on whatever entry now lies at that spot.
  // "Pin" still being there shows that the submenu stayed open, and the missing banner that
  // nothing was pinned.
  await tap(page, page.getByRole("menuitem", { name: "Organize" }), 2);
  await page.getByRole("menuitem", { name: "Pin" }).waitFor();
  expect(await page.getByTestId("pinned-banner").count()).toBe(0);
});

/** A quick flick by its own time stamps. */
async function flick(page: Page, control: Locator, dx: number, dy: number): Promise<void> {
  // It may still be on its way, as the search is that rises with the keyboard.
  await control.hover({ trial: true });
  const box = await control.boundingBox();
  if (!box) throw new Error("There is nothing to flick.");
  // Centres the path on the control: with a width of 300 and dx of -200 it runs from 250 to 50
  // within the box.
  const [x, y] = [box.x + (box.width - dx) / 2, box.y + (box.height - dy) / 2];
  const finger = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  for (let step = 0; step <= 5; step++) {
    const place = { x: x + (dx * step) / 5, y: y + (dy * step) / 5 };
    await finger.send("Input.dispatchTouchEvent", {
      type: step === 0 ? "touchStart" : "touchMove",
      touchPoints: [place],
      timestamp: start + step * 0.01,
    });
  }
  await finger.send("Input.dispatchTouchEvent", {
    type: "touchEnd",
    touchPoints: [],
    timestamp: start + 0.06,
  });
}

it("a flick scrolls a long draft and the search's filters; only what can't scroll is pulled", async () => {
  const { page } = await onPhone();
  await page.keyboard.insertText("A long draft\n".repeat(40));
  // Stands in for an on-screen keyboard 300 pixels high: the own property hides the inherited
  // getter, and the event makes listeners read it.
  await page.evaluate(() => {
    Object.defineProperty(visualViewport, "height", { value: innerHeight - 300 });
    visualViewport?.dispatchEvent(new Event("resize"));
  });
  const collapse = page.getByTestId("composer-collapse");
  const expand = async () => {
    await page.getByTestId("composer-expand").click();
    await collapse.waitFor();
  };
  const below = () =>
    field(page).evaluate((text) => Math.round(text.scrollHeight - text.clientHeight - text.scrollTop));
  await expand();
  // At the top there is nothing to scroll back to, so the downward flick pulls the composer shut
  // instead.
  await field(page).evaluate((text) => text.scrollTo(0, 0));
  await flick(page, field(page), 0, 200);
  await collapse.waitFor({ state: "detached" });

  await field(page).click();
  await expand();
  await flick(page, field(page), 0, -200);
  await expect.poll(below).toBe(0);
  // Now there is text above, so the same flick must scroll; the click on the collapse button
  // afterwards needs the composer still expanded.
  await flick(page, field(page), 0, 200);
  await expect.poll(below).toBeGreaterThan(0);
  await collapse.click();
  await send(page);

  await goHome(page);
  await button(page, "More creation options").click();
  await button(page, "Wide search").click();
  const filters = page.getByTestId("search-filter-carousel");
  const drawer = page.getByTestId("profile-foreground-dismiss");
  await flick(page, filters, -200, 0);
  await expect.poll(() => filters.evaluate(({ scrollLeft }) => scrollLeft)).toBeGreaterThan(0);
  expect(await drawer.count()).toBe(0);
  // Until the first flick's glide has ended the browser keeps the finger, and the row may move on.
  const opensDrawer = async () => {
    // The browser clamps this to the end of the row, where a further flick to the left has nothing
    // left to scroll.
    await filters.evaluate((row) => row.scrollTo(row.scrollWidth, 0));
    await flick(page, filters, -200, 0);
    return drawer.waitFor({ timeout: 3000 }).then(
      () => true,
      () => false,
    );
  };
  await expect.poll(opensDrawer).toBe(true);
});
