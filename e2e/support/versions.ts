import { createHash } from "node:crypto";
import {
  appendFileSync,
  cpSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, onTestFinished } from "vitest";
import { BUILD_FOLDERS } from "../../tools/builds.ts";
import { button } from "./screens.ts";

export const whenKeptOffline = (page: Page) =>
  page.waitForFunction(() => navigator.serviceWorker.controller?.state === "activated");

/** A release of its own for this test, to serve and to change. */
export function copyRelease(): string {
  const folder = mkdtempSync(join(tmpdir(), "orvelline-versions-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // Without the compressed forms, which would hide the changes.
  cpSync(BUILD_FOLDERS.release, folder, { recursive: true, filter: (file) => !/\.(br|gz)$/.test(file) });
  return folder;
}

/** Adds to a file of the release, which makes a new version of it. */
export function changeRelease(folder: string, file: string, added: string): void {
  appendFileSync(join(folder, file), added);
  const revision = createHash("sha256")
    .update(readFileSync(join(folder, file)))
    .digest("base64");
  const serviceWorker = readFileSync(join(folder, "sw.js"), "utf8");
  const changed = serviceWorker.replace(new RegExp(`{[^{}]*"url":"${file}"}`), (text) => {
    const entry = JSON.parse(text);
    return JSON.stringify({ ...entry, revision, integrity: entry.integrity && `sha256-${revision}` });
  });
  // A browser that asks meanwhile would get an empty file, which counts as a new version that can do nothing.
  writeFileSync(join(folder, "sw.new"), changed);
  renameSync(join(folder, "sw.new"), join(folder, "sw.js"));
}

/** The page looks for a new version whenever this happens, once it has settled after its start. */
export const comeIntoView = (page: Page) =>
  page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));

export const whenUpdateIsOffered = (page: Page) =>
  expect
    .poll(async () => {
      await comeIntoView(page);
      return button(page, "Update now").isVisible();
    })
    .toBe(true);
