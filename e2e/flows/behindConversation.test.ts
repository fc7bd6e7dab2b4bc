/*
 * Works on one conversation through the info page behind it: renames it, searches it and exports
 * it. Along the way it looks into the browser's caches, which must hold nothing from the on-use
 * folder until a PDF with Japanese text has needed its font. After that the server is stopped, and
 * the exports that follow have to succeed without it.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { startApp, startWriting } from "../support/app.ts";
import { watchForHighlight } from "../support/expectations.ts";
import { button, exportAs, goHome, heading, screen } from "../support/screens.ts";
import { write } from "../support/writing.ts";

/**
 * Waits for the focus too, as keys pressed before it has moved could go elsewhere.
 */
const whenRevealed = (page: Page) => heading(page, "Conversation info").and(page.locator(":focus")).waitFor();

const keptFiles = (page: Page) =>
  page.evaluate(async () => {
    const kept = await Promise.all(
      (await caches.keys()).map(async (name) => (await caches.open(name)).keys()),
    );
    return kept.flat().map(({ url }) => url);
  });

it("a conversation is renamed, searched and exported, and a large font is kept only once it was needed", async () => {
  const { page, device, server } = await startWriting(startApp());
  await write(page, "Socks and 2**10 things");
  await write(page, "東京の地図です");

  await page.getByTestId("conversation-title-button").click();
  await whenRevealed(page);
  // By key: a click would hit the card while it still slides over the page.
  await page.getByTestId("conversation-info-title").press("Enter");
  await page.keyboard.type("Trip\n");
  await page.getByTestId("info-search").press("Enter");
  await page.keyboard.insertText("地図");
  const highlighted = await watchForHighlight(page);
  await page.getByTestId("reveal-search-hit").press("Enter");
  expect(await highlighted()).toContain("地図");
  await heading(page, "Trip").waitFor();

  // Only a service worker that controls the page sees its requests, so the check of what is kept
  // has to wait for that.
  await page.waitForFunction(() => navigator.serviceWorker.controller?.state === "activated");
  expect((await keptFiles(page)).filter((url) => url.includes("/on-use/"))).toEqual([]);
  await button(page, "Conversation info").click();
  await whenRevealed(page);
  await page.getByTestId("info-share").press("Enter");
  expect((await exportAs(page, "PDF")).content).toContain("NotoSansJP");

  // With the server stopped and the HTTP cache emptied, neither can supply the fonts of the next
  // PDF.
  await server.stop();
  await (await device.context.newCDPSession(page)).send("Network.clearBrowserCache");
  await page.getByTestId("info-share").press("Enter");
  // The two fonts may come in either order, and the s flag lets the dot run across line breaks.
  expect((await exportAs(page, "PDF")).content).toMatch(/NotoSansJP.*Inter|Inter.*NotoSansJP/s);

  await page.keyboard.press("Escape");
  await goHome(page);
  await screen(page, "index")
    .getByTestId("home-conversation-list")
    .getByText("Trip")
    .click({ button: "right" });
  await page.getByRole("menuitem", { name: "Share" }).click();
  // The file is named after the new title, and the stars of 2**10 come out as they were written,
  // not as formatting.
  expect(await exportAs(page, "Text")).toEqual({
    name: "Trip.txt",
    content: expect.stringMatching(/^Orvelline\n\n---\n\nTrip\n.*2\*\*10 things/s),
  });
});
