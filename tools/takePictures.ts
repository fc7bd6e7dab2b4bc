// Takes the README's pictures from the running app, on the sample notebook.
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { field, type } from "../e2e/support/writing.ts";
import { ensureBuilt, PROJECT } from "./builds.ts";
import { startDevice, whenOpen } from "./device.ts";
import { serve } from "./serve.ts";

const FOLDER = join(PROJECT, "docs/pictures");
// One fixed evening, so that a picture changes only when the app does.
const NOW = new Date("2027-03-18T19:40:00Z");
const REST_MS = 1200;

async function take(page: Page, name: string): Promise<void> {
  await page.waitForTimeout(REST_MS);
  await page.screenshot({ path: join(FOLDER, `${name}.png`) });
}

mkdirSync(FOLDER, { recursive: true });
const server = await serve(await ensureBuilt("instrumented"));
const device = await startDevice({
  deviceScaleFactor: 2,
  locale: "en-GB",
  timezoneId: "UTC",
  serviceWorkers: "block",
});
try {
  await device.context.clock.setFixedTime(NOW);
  const page = await whenOpen(await device.open(server.origin));
  await page.evaluate((now) => orvelline.db.development?.fillNotebook({ now }), NOW.getTime());
  await page.goto(server.origin);
  const trip = page.getByText("Lisbon in April");
  await trip.waitFor();
  await take(page, "home");

  await trip.click();
  await field(page).waitFor();
  await page.waitForTimeout(REST_MS);
  await page.mouse.move(20, 400);
  await page.mouse.wheel(0, -10_000);
  await take(page, "conversation");

  await page.mouse.wheel(0, 10_000);
  await type(page, "Belém _early_, then *the ferry* across for lunch");
  await take(page, "writing");

  await page.emulateMedia({ colorScheme: "dark" });
  await page.goto(`${server.origin}/search`);
  await page.getByRole("searchbox").or(page.getByRole("textbox")).fill("train");
  await take(page, "search");
} finally {
  await device.close();
  await server.stop();
}
