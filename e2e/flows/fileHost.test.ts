/*
 * Runs the release from a plain file host, and from no host at all. The first test appends foreign
 * scripts to the pages, uses the app, then takes the host away and expects the app to open again.
 * The second opens the page from disk and reads the notice it shows there, which must stay hidden
 * while scripts are merely slow.
 */
import { appendFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { expect, it } from "vitest";
import { BUILD_FOLDERS } from "../../tools/builds.ts";
import { startApp, startSite } from "../support/app.ts";
import { serveFiles } from "../support/fileHost.ts";
import { copyRelease, whenKeptOffline } from "../support/versions.ts";
import { message, write } from "../support/writing.ts";

it.each([
  { file: "404.html", status: 404 },
  { file: "index.html", status: 200 },
])("needs only files, from a host that answers any other address with $file", async (fallback) => {
  const folder = copyRelease();
  // If the inline script ran, it would leave data-stranger on the html element, which is looked
  // for once the app works.
  const stranger = `<script>document.documentElement.dataset.stranger = 1</script>
    <script type="module" src="https://elsewhere.test/"></script>
    <script type="module" src="/its-own.js"></script>`;
  for (const page of ["index.html", "404.html"]) appendFileSync(join(folder, page), stranger);
  const [{ open, device }, host] = await Promise.all([startApp(), serveFiles(folder, fallback)]);
  const page = await open(`${host.origin}/onboarding`);
  await message(page, "Write any idea below").waitFor();
  await write(page, "On any host");
  await message(page, "then Reply").waitFor();
  expect(await page.locator("html[data-stranger]").count()).toBe(0);

  await whenKeptOffline(page);
  host.stop();
  // With the host stopped and the HTTP cache empty, the reload can only be answered by what the
  // app itself has kept.
  await (await device.context.newCDPSession(page)).send("Network.clearBrowserCache");
  await page.reload();
  await message(page, "On any host").waitFor();
});

it("says what it needs where its files aren't found, as after a double click, but not while they are on their way", async () => {
  const { open, server } = await startSite();
  const page = await open(pathToFileURL(join(BUILD_FOLDERS.release, "index.html")).href);
  const words = page.getByText("Orvelline needs JavaScript, and a web address without a folder");
  await words.waitFor();

  // A handler that neither continues nor answers leaves the requests pending, so the load event
  // may never come. That is why goto waits for the commit only.
  await page.route("**/assets/**", () => {});
  await page.goto(server.origin, { waitUntil: "commit" });
  await words.waitFor({ state: "attached" });
  expect(await words.isVisible()).toBe(false);
});
