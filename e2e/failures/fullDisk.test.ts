import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { type RunningApp, startSite, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { button, firstNote, goHome, heading } from "../support/screens.ts";
import { field, send, type, write } from "../support/writing.ts";

const draftNotSaved = (page: Page) => page.getByText("Couldn’t save your draft. This device may be full.");

/** Leaves the app's files no room to grow, and answers the way to make room again. */
async function fillDisk({ device, server: { origin } }: RunningApp, page: Page) {
  const browser = await device.context.newCDPSession(page);
  await browser.send("Storage.overrideQuotaForOrigin", { origin, quotaSize: 1 });
  return () => browser.send("Storage.overrideQuotaForOrigin", { origin });
}

/** Sends until one is refused: the browser gives an open file some room in advance. Answers what was sent. */
async function sendUntilRefused(page: Page): Promise<{ sent: string[]; refused: string }> {
  const refusal = page.getByText("Message wasn’t sent. Try again.");
  const sent: string[] = [];
  for (;;) {
    const text = `Note ${sent.length + 1}.`;
    await field(page).fill(text);
    await page.getByTestId("composer-send").click();
    await refusal.or(page.getByTestId("composer-placeholder")).waitFor();
    if (await refusal.isVisible()) return { sent, refused: text };
    sent.push(text);
  }
}

function fillLocalStorage(page: Page): Promise<void> {
  return page.evaluate(() => {
    let ballast = "";
    for (let size = 2 ** 23; size >= 1; size /= 2) {
      try {
        localStorage.setItem("orvelline.journal.ballast", ballast + "x".repeat(size));
        ballast += "x".repeat(size);
      } catch {
        // Half as much may still fit.
      }
    }
  });
}

it("on a full disk it says what wasn't saved, still opens the notebook, and goes on once there is room", async () => {
  const app = await startWriting();
  const { page } = app;
  await write(page, "While there was room");
  const makeRoom = await fillDisk(app, page);
  const { sent, refused } = await sendUntilRefused(page);
  const stored = ["While there was room", ...sent];
  await expectConversation(page, stored, refused);

  await page.reload();
  await expectConversation(page, stored, refused);
  await type(page, " And more.");
  await draftNotSaved(page).waitFor();

  await makeRoom();
  await send(page);
  await draftNotSaved(page).waitFor({ state: "detached" });
  await page.reload();
  await expectConversation(page, [...stored, `${refused} And more.`]);
});

it("a first start on a full disk asks for room", async () => {
  const app = await startSite();
  const page = await app.open("/icons/icon.svg");
  const makeRoom = await fillDisk(app, page);
  await page.goto(app.server.origin);
  await heading(page, "This device is full").waitFor();
  await makeRoom();
  await button(page, "Start again").click();
  await page.getByTestId("intro-skip").click();
  await write(page, "Room at last");
});

it("with localStorage full it writes on, and doesn't drop a first note that it couldn't keep", async () => {
  const { page, open, path } = await startWriting();
  await fillLocalStorage(page);
  await write(page, "Sent without a journal");
  await type(page, "Kept by the database");
  await goHome(page);

  await button(page, "New conversation").click();
  await firstNote(page).fill("A first note that is longer than any room that was left. ".repeat(10));
  await button(page, "Draft").click();
  await draftNotSaved(page).waitFor();
  const note = await firstNote(page).inputValue();
  await page.evaluate(() => localStorage.removeItem("orvelline.journal.ballast"));
  await button(page, "Draft").click();
  await firstNote(page).waitFor({ state: "detached" });
  await page.close();

  const next = await open(path);
  await expectConversation(next, ["Sent without a journal"], "Kept by the database");
  await goHome(next);
  await button(next, "New conversation").click();
  expect(await firstNote(next).inputValue()).toBe(note);
});
