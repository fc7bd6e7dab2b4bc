import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import {
  type BrowserContext,
  type BrowserContextOptions,
  type CDPSession,
  chromium,
  type Page,
} from "playwright-core";
import { launchOptions, PHONE } from "./chromium.ts";

/** A browser with a profile of its own on the disk. Playwright's usual contexts keep private files in memory. */
export interface Device {
  context: BrowserContext;
  open(address: string): Promise<Page>;
  /** Ends every page's process from outside, as a system that is short of memory does. The page gets no event. */
  killRenderers(): Promise<void>;
  /** Ends the browser with all its processes, as an empty battery does, and starts it again on the same profile. */
  killBrowser(): Promise<void>;
  close(): Promise<void>;
}

export type DeviceOptions = BrowserContextOptions & {
  args?: string[];
  /** The browser's own settings, as its profile keeps them. */
  preferences?: object;
};

async function browserSession(context: BrowserContext): Promise<CDPSession> {
  const session = await context.browser()?.newBrowserCDPSession();
  if (!session) throw new Error("The browser has gone.");
  return session;
}

const processesOf = async (session: CDPSession) =>
  (await session.send("SystemInfo.getProcessInfo")).processInfo;

function kill(processIds: readonly number[]): void {
  for (const id of processIds) {
    try {
      process.kill(id, "SIGKILL");
    } catch {
      // It ended by itself in the meantime.
    }
  }
}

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
  const startBrowser = () =>
    chromium.launchPersistentContext(profile, {
      ...launch,
      args: [...launch.args, ...args],
      viewport: PHONE,
      locale: "en-US",
      ...options,
    });
  const device: Device = {
    context: await startBrowser(),
    async open(address) {
      const page = await device.context.newPage();
      await page.goto(address);
      return page;
    },
    async killRenderers() {
      const { context } = device;
      const session = await browserSession(context);
      const renderers = async () =>
        (await processesOf(session)).filter(({ type }) => type === "renderer").map(({ id }) => id);
      const pages = context.pages();
      const crashed = pages.map((page) => page.waitForEvent("crash"));
      const killed = await renderers();
      kill(killed);
      await Promise.all(crashed);
      // A spare process has no page that reports its end, and the next page would be given it.
      while ((await renderers()).some((id) => killed.includes(id))) await sleep(5);
      await session.detach();
      // A browser whose last page closes would quit.
      await context.newPage();
      await Promise.all(pages.map((page) => page.close()));
    },
    async killBrowser() {
      const { context } = device;
      const processes = await processesOf(await browserSession(context));
      const closed = context.waitForEvent("close");
      // The browser's own process goes first: it would otherwise hear of the others' ends and act on them.
      kill(
        processes
          .sort((a, b) => Number(b.type === "browser") - Number(a.type === "browser"))
          .map(({ id }) => id),
      );
      await closed;
      device.context = await startBrowser();
    },
    async close() {
      await device.context.close();
      rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
    },
  };
  return device;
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
