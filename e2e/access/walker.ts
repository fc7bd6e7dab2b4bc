import { join } from "node:path";
import type { Locator, Page } from "playwright-core";
import { expect, it } from "vitest";
import { whenOpen } from "../../tools/device.ts";
import { type AppOptions, type RunningApp, startApp } from "../support/app.ts";
import { axeFindings, unreachableControls } from "./findings.ts";
import { installWatcher } from "./watcher.ts";

interface Appearance {
  name: string;
  /** The browser's own font size; 16 is the usual. */
  fontPx: number;
  preferences: Record<string, string>;
  reducedMotion: "reduce" | "no-preference";
}

/** Each is walked once, and every stop is examined in the light and in the dark. */
const APPEARANCES: Appearance[] = [
  { name: "as it comes", fontPx: 16, preferences: {}, reducedMotion: "no-preference" },
  {
    name: "with large text, the browser's font at 200 %, tinted controls and reduced motion",
    fontPx: 32,
    preferences: { textSize: "large", controlStyle: "tinted" },
    reducedMotion: "reduce",
  },
];

/** These stops must report motion, or the watcher is blind. The browser itself animates them, also with few frames. */
const MOVING_STOPS = ["drawer", "filter menu"];

/** The home's rows glide to their new places whatever the setting. */
const GLIDING_STOP = "after undo";

type Role = Parameters<Page["getByRole"]>[0];

/** With `ACCESS_PICTURES` naming a folder, a walk leaves a picture of every stop there. */
const PICTURES = process.env.ACCESS_PICTURES;

const COLOUR_RULES = ["color-contrast", "link-in-text-block"];

export type Walker = ReturnType<typeof walkerOn>;

function walkerOn(app: RunningApp, page: Page, appearance: Appearance) {
  const inReach = page.locator(":not([inert], [inert] *)");
  let colorScheme: "light" | "dark" = "light";
  const rest = () => page.evaluate(() => watcher.atRest());

  /** The last is the uppermost, and a control rather than the scrim of the same name. */
  const find = (role: Role, name?: string | RegExp) =>
    page.getByRole(role, { name, exact: true }).and(inReach).last();

  async function focusIsOn(moment: string, expected: Locator): Promise<void> {
    // The focus may wait for an answer of the worker, in which time the page is at rest. If it never comes, the
    // check below fails.
    await expected
      .and(page.locator(":focus"))
      .waitFor({ state: "attached" })
      .catch(() => {});
    await rest();
    const { focused, focus, moved } = await expected.evaluateAll((elements: Element[]) => ({
      focused: elements.some((element) => element.matches(":focus")),
      focus: document.activeElement?.outerHTML.slice(0, 200),
      moved: watcher.takeMotions(),
    }));
    expect.soft(focused, `${moment}: the focus is on ${focus}`).toBe(true);
    const motion = expect.soft(moved, `${moment}: what moved on the way`);
    if (appearance.reducedMotion === "reduce" && moment !== GLIDING_STOP) motion.toEqual([]);
    else if (MOVING_STOPS.includes(moment)) motion.not.toEqual([]);
  }

  return {
    app,
    page,
    find,
    rest,
    focusIsOn,
    screen: (route: string) => page.locator(`[data-route="${route}"][data-place="top"]`),
    async press(role: Role, name: string | RegExp, button: "left" | "right" = "left") {
      await find(role, name).waitFor();
      await rest();
      await find(role, name).click({ button });
    },
    part: (testID: string) => page.getByTestId(testID).and(inReach).last(),
    /** Works a control by keyboard. */
    async enter(control: Locator) {
      await control.and(page.locator(':not(:disabled, [aria-disabled="true"])')).waitFor();
      await rest();
      // Whoever works by keys has come there by them, and not with the mouse.
      await page.evaluate(() => dispatchEvent(new KeyboardEvent("keydown", { key: "Tab" })));
      await control.press("Enter");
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

async function startWalk(appearance: Appearance, options: AppOptions): Promise<Walker> {
  const app = await startApp({
    build: "instrumented",
    reducedMotion: appearance.reducedMotion,
    permissions: ["clipboard-read", "clipboard-write"],
    // It would copy the whole app at each start.
    serviceWorkers: "block",
    ...options,
    args: [`--blink-settings=defaultFontSize=${appearance.fontPx}`, ...(options.args ?? [])],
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

async function fillNotebook({ app, page }: Walker): Promise<void> {
  await (await whenOpen(page)).evaluate(async () => {
    await orvelline.db.development?.fillNotebook({ messages: 12, conversations: 2, showcase: true });
    orvelline.Storage.setItemSync("orvelline.onboarding.done", "1");
  });
  await page.goto(app.server.origin);
  await (await whenOpen(page)).getByText("Lisbon in April").waitFor();
}

/**
 * One test for each appearance, in a browser of its own. The steps begin on the home of a filled notebook, or
 * with `firstLaunch` in an app that was never opened.
 */
export function walk(
  subject: string,
  steps: (walker: Walker) => Promise<void>,
  { firstLaunch = false, ...options }: AppOptions & { firstLaunch?: boolean } = {},
): void {
  for (const appearance of APPEARANCES)
    it(`${subject}: accessible and keeping the focus, ${appearance.name}`, { timeout: 900_000 }, async () => {
      const walker = await startWalk(appearance, options);
      if (!firstLaunch) await fillNotebook(walker);
      await steps(walker);
    });
}
