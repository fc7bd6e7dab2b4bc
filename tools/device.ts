import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { type BrowserContext, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { launchOptions, PHONE } from "./chromium.ts";

/** A browser with a profile of its own on the disk. Playwright's usual contexts keep private files in memory. */
export interface Device {
  context: BrowserContext;
  open(address: string): Promise<Page>;
  /** Ends every page's process from outside, as a system that is short of memory does. The page gets no event. */
  killRenderers(): Promise<void>;
  close(): Promise<void>;
}

export type DeviceOptions = BrowserContextOptions & {
  args?: string[];
  /** The browser's own settings, as its profile keeps them. */
  preferences?: object;
};

export async function startDevice({
  args = [],
  preferences,
  ...options
}: DeviceOptions = {}): Promise<Device> {
  const profile = mkdtempSync(join(tmpdir(), "orvelline-profile-"));
  if (preferences) {
    mkdirSync(join(profile, "Default"));
    writeFileSync(join(profile, "Default", "Preferences"), JSON.stringify(preferences));
  }
  const launch = launchOptions();
  const context = await chromium.launchPersistentContext(profile, {
    ...launch,
    args: [...launch.args, ...args],
    viewport: PHONE,
    locale: "en-US",
    ...options,
  });
  return {
    context,
    async open(address) {
      const page = await context.newPage();
      await page.goto(address);
      return page;
    },
    async killRenderers() {
      const session = await context.browser()?.newBrowserCDPSession();
      if (!session) throw new Error("The browser has gone.");
      const renderers = async () => {
        const { processInfo } = await session.send("SystemInfo.getProcessInfo");
        return processInfo.filter(({ type }) => type === "renderer").map(({ id }) => id);
      };
      const pages = context.pages();
      const crashed = pages.map((page) => page.waitForEvent("crash"));
      const killed = await renderers();
      for (const id of killed) {
        try {
          process.kill(id, "SIGKILL");
        } catch {
          // It ended by itself in the meantime.
        }
      }
      await Promise.all(crashed);
      // A spare process has no page that reports its end, and the next page would be given it.
      while ((await renderers()).some((id) => killed.includes(id))) await sleep(5);
      await session.detach();
      // A browser whose last page closes would quit.
      await context.newPage();
      await Promise.all(pages.map((page) => page.close()));
    },
    async close() {
      await context.close();
      rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** Waits until an instrumented build has opened its database, so that `orvelline` can be used in `page.evaluate`. */
export async function whenOpen(page: Page): Promise<Page> {
  await page.waitForFunction(() => globalThis.orvelline !== undefined);
  return page;
}

/** Puts a database file in the place of the notebook. The page leaves the app, which must be instrumented. */
export async function plantDatabaseFile(
  page: Page,
  origin: string,
  file: string | Uint8Array,
): Promise<void> {
  await page.goto(`${origin}/bench/pages/pool.html`);
  await page
    .getByLabel("Database file")
    .setInputFiles(
      typeof file === "string" ? file : { name: "planted.db", mimeType: "", buffer: Buffer.from(file) },
    );
  await page.getByText("imported").waitFor();
}
