/*
 * Opens several tabs of one site and checks that a single one at a time has the notebook, while
 * the others show the heading that it is open elsewhere. Pressing “Use here” moves it, and closing
 * or freezing the tab that has it gives it to another. Two tests put a bare page in the app's
 * place to hold a lock by name, so that the app meets a holder that doesn't answer.
 */
import type { Page } from "playwright-core";
import { it } from "vitest";
import { type RunningApp, startSite, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { button, heading } from "../support/screens.ts";
import { type, write } from "../support/writing.ts";

const elsewhere = (page: Page) => heading(page, "Orvelline is open elsewhere");

it("hands the notebook back and forth, and to a waiting tab when the owner closes", async () => {
  const { page: a, open, path } = await startWriting();
  await write(a, "From A");
  const b = await open(path);
  await button(b, "Use here").click();
  await elsewhere(a).waitFor();
  await expectConversation(b, ["From A"]);

  // Typed but not sent, so what has to pass to the other tabs is a draft: it is the third argument
  // of expectConversation below.
  await type(b, "From B");
  await button(a, "Use here").click();
  await elsewhere(b).waitFor();
  await expectConversation(a, ["From A"], "From B");

  const c = await open(path);
  await elsewhere(c).waitFor();
  await a.close();
  await expectConversation(c, ["From A"], "From B");
});

/** A page of the same site that holds one of the app's locks and does nothing else. */
async function holdLock({ open }: RunningApp, name: string): Promise<Page> {
  const page = await open("/icons/icon.svg");
  // The outer promise resolves as soon as the lock is granted, so the test goes on with the lock
  // surely held. The callback's own promise never settles, which keeps the lock until the page
  // closes.
  await page.evaluate(
    (lock) => new Promise((held) => navigator.locks.request(lock, () => new Promise(() => held(0)))),
    name,
  );
  return page;
}

it("asks to close an owner that doesn't answer", async () => {
  const app = await startSite();
  const silent = await holdLock(app, "orvelline.owner");
  const page = await app.open();
  await button(page, "Use here").click();
  await page.getByText("The other tab isn’t answering").waitFor();
  await silent.close();
  await page.getByTestId("intro-skip").waitFor();
});

it("doesn't wait for ever for the lock of an earlier data worker", async () => {
  const app = await startSite();
  const earlier = await holdLock(app, "orvelline.data-worker");
  const page = await app.open();
  await heading(page, "Orvelline stopped unexpectedly").waitFor();
  await earlier.close();
  await button(page, "Start again").click();
  await page.getByTestId("intro-skip").waitFor();
});

it("isn't given the notebook while it waits for it asleep", async () => {
  const { page: owner, open, path } = await startWriting();
  const asleep = await open(path);
  await elsewhere(asleep).waitFor();
  // The browser doesn't suspend a page for a dispatched event, so its scripts run on and could
  // still take the notebook.
  await asleep.evaluate(() => document.dispatchEvent(new Event("freeze")));
  await owner.close();
  await expectConversation(await open(path), []);
  await asleep.evaluate(() => document.dispatchEvent(new Event("resume")));
  await elsewhere(asleep).waitFor();
});

it("lets go when it is frozen and starts anew when it wakes", async () => {
  const { page: frozen, open, path } = await startWriting();
  await type(frozen, "Before the frost");
  await frozen.evaluate(() => document.dispatchEvent(new Event("freeze")));
  await expectConversation(await open(path), [], "Before the frost");
  await frozen.evaluate(() => document.dispatchEvent(new Event("resume")));
  await elsewhere(frozen).waitFor();
});
