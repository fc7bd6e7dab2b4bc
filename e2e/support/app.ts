import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { BUILD_FOLDERS, type BuildKind } from "../../tools/builds.ts";
import { type Device, type DeviceOptions, startDevice } from "../../tools/device.ts";
import { type ServedApp, serve } from "../../tools/serve.ts";

export interface RunningApp {
  device: Device;
  server: ServedApp;
  /** Opens a new tab at a path of the app. */
  open(path?: string): Promise<Page>;
}

type AppOptions = DeviceOptions & { build?: BuildKind; folder?: string };

/** The built app on its own server and in a browser that has never seen it; both end with the test. */
export async function startApp({
  build = "release",
  folder = BUILD_FOLDERS[build],
  ...options
}: AppOptions = {}): Promise<RunningApp> {
  const [server, device] = await Promise.all([serve(folder), startDevice(options)]);
  onTestFinished(async () => void (await Promise.all([device.close(), server.stop()])));
  return { device, server, open: (path = "/") => device.open(server.origin + path) };
}
