/*
 * Tests what the rest of the app stands on: stored preferences, the rule of one live tab, the
 * start, and work without a server. Most tests write a value in one page, break something, and
 * read the value back in the same or another page. Reading and writing both wait until the app is
 * open in that page, so a read also proves that the page has taken over. They reach the app
 * through a global object, for which these tests start the instrumented build.
 */
import { appendFileSync, cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { describe, expect, it, onTestFinished } from "vitest";
import { BUILD_FOLDERS } from "../tools/builds.ts";
import { whenOpen } from "../tools/device.ts";
import { startApp } from "./support/app.ts";

const KEY = "orvelline.test.value";
/**
 * The function runs inside the page and can't see this module's constants, so the key is handed
 * over as an argument.
 */
const read = async (page: Page) =>
  (await whenOpen(page)).evaluate((key) => orvelline.Storage.getItemSync(key), KEY);
const write = async (page: Page, value: string) =>
  (await whenOpen(page)).evaluate(({ key, value }) => orvelline.Storage.setItemSync(key, value), {
    key: KEY,
    value,
  });
const elsewhere = (page: Page) => page.getByRole("heading", { name: "Orvelline is open elsewhere" });
const useHere = (page: Page) => page.getByRole("button", { name: "Use here" }).click();
const whenOffline = (page: Page) =>
  page.waitForFunction(() => navigator.serviceWorker.controller?.state === "activated");

describe("preferences", () => {
  it("survive a reload, a renderer killed in the task of the write, and the loss of localStorage", async () => {
    const app = await startApp({ build: "instrumented" });
    let page = await app.open();
    await write(page, "reloaded");
    await page.reload();
    expect(await read(page)).toBe("reloaded");

    // Listening starts before the write; once the page is in its loop it can't be asked anything.
    const written = page.waitForEvent("console", (message) => message.text() === "written");
    page
      .evaluate((key) => {
        orvelline.Storage.setItemSync(key, "killed");
        console.log("written");
        // Never gives the task back, so nothing that the write has put off until later can run.
        // What survives the kill was stored during the call itself.
        for (;;);
      }, KEY)
      .catch(() => {});
    await written;
    await app.device.killRenderers();
    page = await app.open();
    expect(await read(page)).toBe("killed");

    await write(page, "from the file");
    // The database call is awaited before localStorage is emptied, and after the reload the value
    // has to come from another place.
    await page.evaluate(async () => {
      await orvelline.db.conversationList.listConversations();
      localStorage.clear();
    });
    await page.reload();
    expect(await read(page)).toBe("from the file");
  });
});

describe("one live tab", () => {
  it("hands the notebook back and forth, and to a waiting tab when the owner closes", async () => {
    const app = await startApp({ build: "instrumented" });
    const a = await app.open();
    await write(a, "from A");
    const b = await app.open();
    await useHere(b);
    await elsewhere(a).waitFor();
    expect(await read(b)).toBe("from A");

    await write(b, "from B");
    // Taking the notebook back reloads the tab; the wait is set up together with the click so that
    // the load isn't missed.
    await Promise.all([a.waitForEvent("load"), useHere(a)]);
    await elsewhere(b).waitFor();
    expect(await read(a)).toBe("from B");

    const c = await app.open();
    await elsewhere(c).waitFor();
    // Nobody presses "Use here" in the third tab: closing the owner is enough to let it open.
    await a.close();
    expect(await read(c)).toBe("from B");
  });

  it("asks to close an owner that doesn't answer", async () => {
    const app = await startApp({ build: "instrumented" });
    // An image of the same origin shares the app's locks but runs none of its code, so this tab
    // can hold the lock and never answer.
    const silent = await app.open("/icons/icon.svg");
    await silent.evaluate(
      () =>
        new Promise((held) => navigator.locks.request("orvelline.owner", () => new Promise(() => held(0)))),
    );
    const page = await app.open();
    await useHere(page);
    await page.getByText("The other tab isn’t answering").waitFor();
    await silent.close();
    await whenOpen(page);
  });

  it("lets go when it is frozen and starts anew when it wakes", async () => {
    const app = await startApp({ build: "instrumented" });
    const frozen = await app.open();
    await write(frozen, "before the frost");
    await frozen.evaluate(() => document.dispatchEvent(new Event("freeze")));
    // The new tab opens without a click on "Use here", which shows that the frozen one has let go.
    expect(await read(await app.open())).toBe("before the frost");
    await frozen.evaluate(() => document.dispatchEvent(new Event("resume")));
    await elsewhere(frozen).waitFor();
  });

  it("fails its calls and offers a new start when the worker dies", async () => {
    const app = await startApp({ build: "instrumented" });
    const page = await whenOpen(await app.open());
    // Closing is put off to a later task so that this call can still return before its worker is
    // gone.
    await page.workers()[0]?.evaluate(() => void setTimeout(() => self.close()));
    const startAgain = page.getByRole("button", { name: "Start again" });
    await startAgain.waitFor();
    // A call made after the worker's end must be rejected, not left waiting.
    await expect(page.evaluate(() => orvelline.db.conversationList.listConversations())).rejects.toThrow(
      "has stopped",
    );
    await Promise.all([page.waitForEvent("load"), startAgain.click()]);
    await whenOpen(page);
  });
});

describe("a start that can't work says why", () => {
  it("at an insecure address", async () => {
    const app = await startApp({
      args: ["--host-resolver-rules=MAP phone.test 127.0.0.1", "--no-proxy-server"],
    });
    const page = await app.device.open(`http://phone.test:${app.server.port}/`);
    await page.getByRole("heading", { name: "This address isn’t secure" }).waitFor();
  });
});

describe("offline and updates", () => {
  it("starts with the server gone", async () => {
    const app = await startApp({ build: "instrumented" });
    const page = await app.open();
    await write(page, "offline");
    await whenOffline(page);
    await app.server.stop();
    // An address other than the first one opened, so the service worker has to answer for it as
    // well.
    await page.goto(`${app.server.origin}/settings`);
    expect(await read(page)).toBe("offline");
  });

  it.each(["when the person agrees", "at the next start"])("takes on a new version only %s", async (when) => {
    // Works on a copy, since the files are changed below and the build is shared.
    const folder = mkdtempSync(join(tmpdir(), "orvelline-versions-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    cpSync(BUILD_FOLDERS.release, folder, { recursive: true });
    const page = await (await startApp({ folder })).open();
    await whenOffline(page);

    appendFileSync(join(folder, "theme.js"), 'document.documentElement.dataset.version = "new";');
    // A browser notices a new version by a changed service worker file, and the changed revision
    // makes that worker fetch theme.js anew.
    const serviceWorker = readFileSync(join(folder, "sw.js"), "utf8");
    writeFileSync(
      join(folder, "sw.js"),
      serviceWorker.replace(/"revision":"\w+","url":"theme.js"/, '"revision":"new","url":"theme.js"'),
    );
    await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
    const update = page.getByTestId("update-now");
    await update.waitFor();
    const newVersion = page.locator('html[data-version="new"]');
    // The update is ready and offered, yet the page must still run the old version.
    expect(await newVersion.count()).toBe(0);

    await (when === "at the next start" ? page.reload({ waitUntil: "commit" }) : update.click());
    await newVersion.waitFor({ state: "attached" });
  });
});
