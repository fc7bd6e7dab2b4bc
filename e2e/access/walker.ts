import { join } from "node:path";
import type { Locator, Page } from "playwright-core";
import { expect } from "vitest";
import { type RunningApp, startApp } from "../support/app.ts";
import { axeFindings, describeFocus, unreachableControls } from "./findings.ts";
import { installWatcher } from "./watcher.ts";

export interface Appearance {
  name: string;
  /** The browser's own font size; 16 is the usual. */
  fontPx: number;
  preferences: Record<string, string>;
  reducedMotion: "reduce" | "no-preference";
}

type Role = Parameters<Page["getByRole"]>[0];

/** With `ACCESS_PICTURES` naming a folder, a walk leaves a picture of every stop there. */
const PICTURES = process.env.ACCESS_PICTURES;

const COLOUR_RULES = ["color-contrast", "link-in-text-block"];

export type Walker = ReturnType<typeof walkerOn>;

function walkerOn(app: RunningApp, page: Page, appearance: Appearance) {
  const motions = new Map<string, string[]>();
  const inReach = page.locator(":not([inert], [inert] *)");
  let colorScheme: "light" | "dark" = "light";
  const rest = () => page.evaluate(() => watcher.atRest());

  /** The last is the uppermost, and a control rather than the scrim of the same name. */
  const find = (role: Role, name?: string | RegExp) =>
    page.getByRole(role, { name, exact: true }).and(inReach).last();

  async function focusIsOn(moment: string, expected: Locator): Promise<void> {
    await expected.waitFor({ state: "attached" });
    await rest();
    const focused = (await expected.and(page.locator(":focus")).count()) > 0;
    expect.soft(focused, `${moment}: the focus is on ${await describeFocus(page)}`).toBe(true);
    motions.set(moment, await page.evaluate(() => watcher.takeMotions()));
  }

  return {
    app,
    page,
    /** What moved on the way to each stop. */
    motions,
    find,
    rest,
    focusIsOn,
    screen: (route: string) => page.locator(`[data-route="${route}"][data-place="top"]`),
    async press(role: Role, name: string | RegExp, button: "left" | "right" = "left") {
      await find(role, name).waitFor();
      await rest();
      await find(role, name).click({ button });
    },
    /** Examines what is on the screen, in the light and in the dark. */
    async stop(name: string, focus: Locator) {
      await focusIsOn(name, focus);
      const found = await unreachableControls(page);
      // The change of scheme changes nothing but colours.
      for (const only of [undefined, COLOUR_RULES]) {
        if (only) {
          colorScheme = colorScheme === "light" ? "dark" : "light";
          await page.emulateMedia({ colorScheme });
          await rest();
        }
        found.push(...(await axeFindings(page, only)));
        const picture = `${appearance.fontPx}-${name}.png`;
        if (PICTURES && !only) await page.screenshot({ path: join(PICTURES, picture) });
      }
      expect.soft([...new Set(found)], name).toEqual([]);
    },
    /** Closes what is uppermost with the Escape key. */
    async leave(name: string, focus: Locator) {
      await page.keyboard.press("Escape");
      await rest();
      await focusIsOn(`after ${name}`, focus);
    },
  };
}

/** A first launch in this appearance. */
export async function startWalk(appearance: Appearance): Promise<Walker> {
  const app = await startApp({
    build: "instrumented",
    args: [`--blink-settings=defaultFontSize=${appearance.fontPx}`],
    reducedMotion: appearance.reducedMotion,
    permissions: ["clipboard-read", "clipboard-write"],
  });
  const { context } = app.device;
  context.setDefaultTimeout(120_000);
  await context.addInitScript(installWatcher);
  await context.addInitScript((preferences) => {
    for (const [name, value] of Object.entries(preferences))
      localStorage.setItem(`orvelline.preferences.${name}`, value);
  }, appearance.preferences);
  return walkerOn(app, await app.open(), appearance);
}
