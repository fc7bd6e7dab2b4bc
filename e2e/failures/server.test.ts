/*
 * Takes the server away, lets files go missing or cuts them short, and changes the release under a
 * running app, then checks that the app starts, explains itself or updates without losing notes or
 * drafts. Most faults come from a proxy callback, from aborted requests in the page or from edits
 * to a copied release folder; browsers that lack something are imitated by deleting it before the
 * app loads. Tests about offline starts and updates first wait until the files are kept, because
 * before that there is no copy to start from or to replace.
 */
import { appendFileSync } from "node:fs";
import type { ServerResponse } from "node:http";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { describe, expect, it, onTestFinished } from "vitest";
import { BUILD_FOLDERS } from "../../tools/builds.ts";
import { serve } from "../../tools/serve.ts";
import { startApp, startSite, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { serveBehindProxy } from "../support/proxy.ts";
import { banner, button, firstNote, goHome, heading, row } from "../support/screens.ts";
import {
  changeRelease,
  comeIntoView,
  copyRelease,
  whenKeptOffline,
  whenUpdateIsOffered,
} from "../support/versions.ts";
import { patchNewWorkers } from "../support/workers.ts";
import { chooseAction, type, write } from "../support/writing.ts";

const notLoaded = (page: Page) => heading(page, "A part of Orvelline couldn’t be loaded.");

describe("with the server gone", () => {
  it("a browser that has seen the app once starts it, also screens and languages that it never showed", async () => {
    const { page, device, server, open, path } = await startWriting(startApp());
    await write(page, "With a server");
    // Has to come before the server stops, or the service worker might still lack files that the
    // screens below need.
    await whenKeptOffline(page);
    await server.stop();
    // Only the service worker's copy is promised to last.
    await (await device.context.newCDPSession(page)).send("Network.clearBrowserCache");
    await page.close();

    const offline = await open(path);
    await write(offline, "Without one");
    await expectConversation(offline, ["With a server", "Without one"]);
    await goHome(offline);
    await button(offline, "New conversation").click();
    await firstNote(offline).waitFor();
    // These are full page loads, not moves within the app, so the start itself has to work at each
    // address without a server.
    await offline.goto(`${server.origin}/search`);
    await offline.getByTestId("search-results").getByText("Without one").waitFor();
    await offline.goto(`${server.origin}/settings`);
    await offline.getByTestId("language-option-es").click();
    await offline.getByTestId("settings-apply").click();
    // The Spanish word for language shows that the translation arrived while the server was gone.
    await offline.getByText("Idioma", { exact: true }).waitFor();
  });

  it("so does one whose kept files a cleaner has removed, after another start with the server", async () => {
    const { page, device, server } = await startWriting(startApp());
    await write(page, "Kept");
    await whenKeptOffline(page);
    // Adds up the entries of all caches, so two caches with 3 and 4 files give 7. The total taken
    // before the deletion is the goal that the reload must reach again.
    const countFiles = () =>
      page.evaluate(async () => {
        const kept = (await caches.keys()).map(async (name) => (await caches.open(name)).keys());
        return (await Promise.all(kept)).flat().length;
      });
    const all = await countFiles();
    // Deleting the caches leaves the service worker registered, so the reload meets a worker whose
    // files are gone.
    await page.evaluate(async () => Promise.all((await caches.keys()).map((name) => caches.delete(name))));
    await page.reload();
    await expect.poll(countFiles).toBe(all);

    await server.stop();
    await (await device.context.newCDPSession(page)).send("Network.clearBrowserCache");
    await page.reload();
    await expectConversation(page, ["Kept"]);
  });

  it("so does one whose first visit was short, although a proxy had cut a file short", async () => {
    // The promise's executor runs at once and replaces this empty function, so the callback below
    // can let the first request go.
    let askForNext = () => {};
    const nextIsAsked = new Promise<void>((resolve) => {
      askForNext = resolve;
    });
    let asked = 0;
    const origin = await serveBehindProxy(async ({ url = "", headers }, response) => {
      // Requests made by fetch carry the destination "empty", whereas scripts that a page loads
      // carry "script", so the count leaves the page's own scripts alone.
      if (headers["sec-fetch-dest"] !== "empty" || !/^\/assets\/.*\.js$/.test(url)) return false;
      const turn = ++asked;
      // One after another, they would take a phone longer than such a visit.
      if (turn === 1) await nextIsAsked;
      else askForNext();
      if (turn !== 2) return false;
      // Status 200 makes the stump look complete, and the header lets the browser's cache keep it
      // for a year. Fetching it again must therefore get past that cache to reach the whole file.
      response.writeHead(200, { "Cache-Control": "max-age=31536000, immutable" }).end("half");
      return true;
    });
    const { open } = await startApp();
    // Nothing more is asserted: the wait itself fails if the files don't all get kept.
    await whenKeptOffline(await open(origin));
  });

  it("a browser without a copy goes on writing, says what it can't show, and shows it when the server is back", async () => {
    const { page, server } = await startWriting();
    await server.stop();
    await write(page, "Without a server");
    await goHome(page);
    await page.getByTestId("open-profile-sidebar").click();
    await notLoaded(page).waitFor();
    // The history may still be on its way home; the drawer's guard follows after that.
    await page.waitForFunction(() => history.state?.orvelline.guard);
    await page.goBack();
    await row(page, "Without a server").waitFor();

    await page.getByTestId("open-profile-sidebar").click();
    await notLoaded(page).waitFor();
    // The same port is needed because the open page goes on asking its own origin. The new server
    // is stopped when the test ends, whether or not it passes.
    onTestFinished((await serve(BUILD_FOLDERS.release, server.port)).stop);
    await button(page, "Try again").click();
    await page.getByTestId("profile-home").waitFor();
  });

  it("a part that is missing leaves the screen as it is, and comes with the next try", async () => {
    const { page } = await startWriting();
    const missing = /\/(CalloutSurface|EntryHits)-.*\.js$/;
    const notice = banner(page, "This part couldn’t be loaded.");
    await page.route(missing, (route) => route.abort());
    // Modules that are already loaded stay in memory, so the page must start anew for the missing
    // files to matter.
    await page.reload();
    await write(page, "Pinned");
    await chooseAction(page, "Pinned", "Organize", "Pin");
    const options = page.getByTestId("pinned-banner").getByRole("button").last();
    await options.click();
    await notice.waitFor();
    await page.unroute(missing);
    // The same button is pressed again without a reload, so the failed part must be asked for a
    // second time within the same page.
    await options.click();
    await button(page, "Unpin").click();

    await page.route(missing, (route) => route.abort());
    await page.reload();
    await goHome(page);
    await page.getByTestId("home-search-input").click();
    await notice.waitFor();
    await page.unroute(missing);
    await page.getByTestId("home-search-input").fill("pinned");
    await page.getByTestId("search-result").first().waitFor();
  });

  it("a part that a browser has given up for the life of the page comes with a new one, and so does what was typed", async () => {
    const { page, server, path } = await startWriting();
    let loadedAnew = false;
    page.on("request", (request) => {
      // Once a navigation has been seen this stays true, so scripts fail for as long as the old
      // page lives and load in the next one. Trying again within the old page can't help.
      loadedAnew ||= request.isNavigationRequest();
    });
    await page.route(/\.js$/, (route) => (loadedAnew ? route.continue() : route.abort()));
    await write(page, "Sent before");
    await type(page, "Still here");
    await goHome(page);
    await page.getByTestId("open-profile-sidebar").click();
    // The event is awaited from before the click; otherwise a fast load could be over before
    // anyone listens.
    await Promise.all([page.waitForEvent("domcontentloaded"), button(page, "Try again").click()]);
    await page.getByTestId("open-profile-sidebar").click();
    await page.getByTestId("profile-home").waitFor();
    await page.goto(server.origin + path);
    await expectConversation(page, ["Sent before"], "Still here");
  });

  it("a start that is cut off half-way says so and can be tried again", async () => {
    const { page } = await startWriting();
    await type(page, "Still here");
    // The three files break the start at different stages: the entry script, the home module and
    // the WebAssembly binary. The text typed once before the loop has to come through all three
    // failures.
    for (const file of [/\/index-.*\.js$/, /\/home-.*\.js$/, /\.wasm$/]) {
      await page.route(file, (request) => request.abort());
      await page.reload();
      await notLoaded(page).waitFor();
      await page.unroute(file);
      await button(page, "Try again").click();
      await expectConversation(page, [], "Still here");
    }
  });
});

it("says why it can't start at an insecure address", async () => {
  const app = await startApp({
    args: ["--host-resolver-rules=MAP phone.test 127.0.0.1", "--no-proxy-server"],
  });
  const page = await app.device.open(`http://phone.test:${app.server.port}/`);
  await heading(page, "This address isn’t secure").waitFor();
});

it("opens the notebook once at an address with a password", async () => {
  const { open, server } = await startSite();
  // Relative addresses on such a page can take over the name and password, and fetch refuses a URL
  // that contains them.
  server.origin = server.origin.replace("//", "//me:secret@");
  await (await open()).getByTestId("intro-skip").waitFor();
});

it.each([
  { title: "This browser is too old", lack: "delete globalThis.WebAssembly;" },
  {
    title: "Orvelline can’t keep notes here",
    // As in a private tab of Safari 16.
    lack: `delete StorageManager.prototype.estimate;
      StorageManager.prototype.getDirectory = () => Promise.reject(new DOMException("", "UnknownError"));`,
  },
])("says why it can't start in such a browser: $title", async ({ title, lack }) => {
  const { device, server } = await startSite();
  const page = await device.context.newPage();
  await page.addInitScript(lack);
  // Init scripts reach pages and frames but not workers, so the same lines have to be put into new
  // workers separately. Both must be set up before the page is opened.
  await patchNewWorkers(page, lack);
  await page.goto(server.origin);
  await heading(page, title).waitFor();
});

it("takes on a new version only when the person agrees or at the next start, and keeps what is being typed", async () => {
  const folder = copyRelease();
  const { page } = await startWriting(startApp({ folder }));
  await whenKeptOffline(page);
  await write(page, "A thought");
  await type(page, "Half a thought");

  // Each key is also the version that the release announces in theme.js, so the attribute on the
  // html element tells which way brought it in. The order counts: the first way types the title
  // that the check after each round looks for.
  const ways = {
    agreed: async () => {
      await page.getByTestId("conversation-title-button").click();
      await heading(page, "Conversation info").and(page.locator(":focus")).waitFor();
      await page.getByTestId("conversation-info-title").press("Enter");
      await page.keyboard.type("Half a title");
      // The panel hides the offer. When that is pressed, the title is still being stored.
      await page.goBack();
      await button(page, "Update now").click();
    },
    // Each request starts the old service worker again while it is stopping.
    agreedWhileLoading: () =>
      button(page, "Update now").evaluate((button: HTMLElement) => {
        button.click();
        // Sends 25 requests, at 0, 20 and so on up to 480 ms; the third argument of setTimeout is
        // handed to fetch as its address.
        for (let delay = 0; delay < 500; delay += 20) setTimeout(fetch, delay, "/theme.js");
      }),
    // Returns as soon as the new document begins, since the caller already waits for the load
    // event.
    restarted: () => page.reload({ waitUntil: "commit" }),
  };
  for (const [version, takeOn] of Object.entries(ways)) {
    changeRelease(folder, "theme.js", `document.documentElement.dataset.version = "${version}";`);
    await whenUpdateIsOffered(page);
    const newVersion = page.locator(`html[data-version="${version}"]`);
    // The offer is on the screen but the old version must still be running; without this check an
    // update that took over unasked would pass.
    expect(await newVersion.count()).toBe(0);

    // A start waits only so long for the change; on a busy machine it may take another.
    do {
      await Promise.all([page.waitForEvent("load"), takeOn()]);
      await expectConversation(page, ["A thought"], "Half a thought");
    } while ((await newVersion.count()) === 0);
    await heading(page, "Half a title").waitFor();
  }
});

it("starts offline with a version that was being fetched when another one took over", async () => {
  const folder = copyRelease();
  // The proxy reads answering and held anew at each request, so the test changes the server's
  // behaviour by assigning to them.
  let answering = true;
  let held = Promise.resolve();
  let letGo = () => {};
  const origin = await serveBehindProxy(async ({ url }, response) => {
    if (url === "/theme.js") await held;
    // Cutting the connection gives the browser a network error, as a server that is gone would,
    // instead of an answer with an error status.
    if (!answering) response.destroy();
    return !answering;
  }, folder);
  const { open } = await startApp();
  const page = await open(origin);
  await whenKeptOffline(page);
  const release = (version: string) =>
    changeRelease(folder, "theme.js", `document.documentElement.dataset.version = "${version}";`);
  const takeOn = async (version: string) => {
    await whenUpdateIsOffered(page);
    await button(page, "Update now").click();
    await page.locator(`html[data-version="${version}"]`).waitFor();
  };
  // Counts the copies of index.html in the precache. With removeNewer it deletes all but the
  // oldest, as a cache lists its entries in the order they were added, but returns the count from
  // before: 2 leaves one behind and still gives 2.
  const pagesKept = ({ removeNewer = false } = {}) =>
    page.evaluate(async (removeNewer) => {
      const [name = ""] = (await caches.keys()).filter((name) => name.includes("precache"));
      const cache = await caches.open(name);
      const pages = (await cache.keys()).filter(({ url }) => url.includes("/index.html"));
      if (removeNewer) for (const newer of pages.slice(1)) await cache.delete(newer);
      return pages.length;
    }, removeNewer);

  // The second version waits to be taken on while the third is fetched. The third stores its
  // changed index.html, which makes two copies, and then hangs at theme.js.
  release("second");
  await whenUpdateIsOffered(page);
  held = new Promise((resolve) => {
    letGo = resolve;
  });
  changeRelease(folder, "index.html", "\n");
  release("third");
  await comeIntoView(page);
  await expect.poll(() => pagesKept()).toBe(2);
  // Requests for theme.js still hang here, so the second version has to start from its kept copy.
  await takeOn("second");
  // Earlier releases do remove it when they take over.
  expect(await pagesKept({ removeNewer: true })).toBe(2);
  letGo();
  await takeOn("third");
  // One copy must remain although the third version's page was deleted during its installation. It
  // therefore has to be stored again when that version takes over, or the start without a server
  // below would fail.
  await expect.poll(() => pagesKept()).toBe(1);

  answering = false;
  await page.reload();
  await page.locator('html[data-version="third"]').waitFor();
});

it.each([
  ["hasn't begun", () => {}],
  ["has begun", (response: ServerResponse) => response.writeHead(200).write("{")],
])("takes on a new version although a link preview is awaited, whose answer %s", async (_, begin) => {
  const folder = copyRelease();
  let whenAsked = () => {};
  const asked = new Promise<void>((resolve) => {
    whenAsked = resolve;
  });
  const origin = await serveBehindProxy(({ url }, response) => {
    if (url !== "/api/page") return false;
    // The response is left without an end in both cases, so the request stays open while the
    // update is taken on.
    begin(response);
    whenAsked();
    return true;
  }, folder);
  const app = await startApp();
  const { page } = await startWriting(Promise.resolve({ ...app, open: () => app.open(origin) }));
  await whenKeptOffline(page);
  changeRelease(folder, "theme.js", 'document.documentElement.dataset.version = "new";');
  await whenUpdateIsOffered(page);
  // The promise is dropped so that evaluate returns at once, and its failure is caught because the
  // new start breaks the request off.
  await page.evaluate(() => void fetch("/api/page", { method: "POST" }).catch(() => {}));
  // Without this the update could begin before the request had reached the server, and nothing
  // would be awaited.
  await asked;
  await button(page, "Update now").evaluate((button: HTMLElement) => {
    // The page would otherwise start anew after a while, whatever it waits for.
    globalThis.setTimeout = (() => 0) as unknown as typeof setTimeout;
    button.click();
  });
  await page.locator('html[data-version="new"]').waitFor();
});

it("refuses an older version, which couldn't open the notebook any more", async () => {
  const folder = copyRelease();
  const { page } = await startWriting(startApp({ folder }));
  await whenKeptOffline(page);
  // Opening a cache creates it, so the name alone is left for the new worker to find.
  await page.evaluate(() => caches.open("schema-1000"));
  // All its files are still kept.
  appendFileSync(join(folder, "sw.js"), "\n");
  const outcome = await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    return new Promise((resolve) => {
      registration.addEventListener("updatefound", () => {
        const worker = registration.installing;
        // The first change after installing is either to installed or to redundant, and a promise
        // keeps its first result. Redundant means that the installation was turned down.
        worker?.addEventListener("statechange", () => resolve(worker.state));
      });
      void registration.update();
    });
  });
  expect(outcome).toBe("redundant");
});

// The last column blocks scripts to imitate modules that the browser can't run. The first pattern
// matches no address; with the home module blocked the entry script can still speak, and with the
// entry script blocked the message must come from elsewhere.
it.each([
  ["says so", "delete Array.prototype.toSorted", /^$/],
  ["says so even when it can't run the app's modules", "delete Array.prototype.toSorted", /home-.*\.js$/],
  ["says so even when it can't run any module", "delete Object.hasOwn", /index-.*\.js$/],
])("a browser that is too old %s", async (_, lack, blocked) => {
  const { open, server } = await startSite();
  // An icon gives a page to prepare without starting the app, so the deletion and the block are in
  // place at its first load.
  const page = await open("/icons/icon.svg");
  await page.addInitScript(lack);
  await page.route(blocked, (route) => route.abort());
  await page.goto(server.origin);
  await heading(page, "This browser is too old").waitFor();
});
