import { appendFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import { startApp } from "../support/app.ts";
import { serveFiles } from "../support/fileHost.ts";
import { copyRelease, whenKeptOffline } from "../support/versions.ts";
import { message, write } from "../support/writing.ts";

it.each([
  { file: "404.html", status: 404 },
  { file: "index.html", status: 200 },
])("needs only files, from a host that answers any other address with $file", async (fallback) => {
  const folder = copyRelease();
  const stranger = `<script>document.documentElement.dataset.stranger = 1</script>
    <script type="module" src="https://elsewhere.test/"></script>`;
  for (const page of ["index.html", "404.html"]) appendFileSync(join(folder, page), stranger);
  const [{ open, device }, host] = await Promise.all([startApp(), serveFiles(folder, fallback)]);
  const page = await open(`${host.origin}/onboarding`);
  await message(page, "Write any idea below").waitFor();
  await write(page, "On any host");
  await message(page, "then Reply").waitFor();
  expect(await page.locator("html[data-stranger]").count()).toBe(0);

  await whenKeptOffline(page);
  host.stop();
  await (await device.context.newCDPSession(page)).send("Network.clearBrowserCache");
  await page.reload();
  await message(page, "On any host").waitFor();
});
