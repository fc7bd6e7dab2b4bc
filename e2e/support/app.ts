import type { Page } from "playwright-core";
import { afterAll, onTestFinished } from "vitest";
import type { Network } from "../../server/publicFetch.ts";
import { BUILD_FOLDERS, type BuildKind } from "../../tools/builds.ts";
import { type Device, type DeviceOptions, startDevice } from "../../tools/device.ts";
import { type ServedApp, serve } from "../../tools/serve.ts";
import { field } from "./writing.ts";

export interface RunningApp {
  device: Device;
  server: ServedApp;
  /** Opens a new tab at a path of the app, or at a whole address. */
  open(path?: string): Promise<Page>;
}

/** It only ends a step that hangs, and is wide enough for a machine under full load. */
const STEP_LIMIT_MS = 90_000;

export type AppOptions = DeviceOptions & { build?: BuildKind; folder?: string; network?: Network };

function runningApp(device: Device, server: ServedApp): RunningApp {
  return {
    device,
    server,
    open(path = "/") {
      // A browser that was killed has come back with a new context.
      device.context.setDefaultTimeout(STEP_LIMIT_MS);
      return device.open(new URL(path, server.origin).href);
    },
  };
}

/** The built app on its own server and in a browser that has never seen it; both end with the test. */
export async function startApp({
  build = "release",
  folder = BUILD_FOLDERS[build],
  network,
  ...options
}: AppOptions = {}): Promise<RunningApp> {
  const [server, device] = await Promise.all([serve(folder, 0, network), startDevice(options)]);
  onTestFinished(async () => void (await Promise.all([device.close(), server.stop()])));
  return runningApp(device, server);
}

let sharedBrowser: Promise<Device> | undefined;
let sitesMade = 0;
afterAll(async () => (await sharedBrowser)?.close());

/**
 * Like `startApp` at half the cost. The tests of a file share one browser, but each has a site of its own, and
 * with it its own files, storage and locks. No service worker copies the app.
 */
export async function startSite(build: BuildKind = "release"): Promise<RunningApp> {
  sharedBrowser ??= startDevice({ serviceWorkers: "block" });
  const [served, device] = await Promise.all([serve(BUILD_FOLDERS[build]), sharedBrowser]);
  const server = { ...served, origin: `http://site-${++sitesMade}.localhost:${served.port}` };
  onTestFinished(async () => {
    // The first page is an empty one, which keeps the browser from quitting.
    const [, ...opened] = device.context.pages();
    await Promise.all([server.stop(), ...opened.map((page) => page.close())]);
  });
  return runningApp(device, server);
}

export interface Sitting extends RunningApp {
  page: Page;
  /** The address of the first conversation. */
  path: string;
}

/** The shortest way to an empty conversation with the caret in its field. */
export async function startWriting(starting = startSite()): Promise<Sitting> {
  const app = await starting;
  const page = await app.open();
  await page.getByTestId("intro-skip").click();
  await field(page).click();
  await page.waitForURL(/\/conversation\//);
  return { ...app, page, path: new URL(page.url()).pathname };
}
