import { setTimeout as pause } from "node:timers/promises";
import { isDeepStrictEqual } from "node:util";
import type { Browser, KeyInput, Page } from "puppeteer-core";

/** It only ends a step that hangs, and is wide enough for a machine under full load. */
export const STEP_LIMIT_MS = 90_000;
const POLL_MS = 100;

export const byId = (testID: string): string => `[data-testid="${testID}"]`;

/** Asks until the answer is accepted. A question that fails, as during a reload, is asked again. */
export async function until<T>(
  what: string,
  ask: () => Promise<T>,
  accept: (answer: T) => boolean,
): Promise<T> {
  let last: unknown;
  for (const end = Date.now() + STEP_LIMIT_MS; Date.now() < end; await pause(POLL_MS)) {
    try {
      const answer = await ask();
      if (accept(answer)) return answer;
      last = answer;
    } catch (error) {
      last = String(error);
    }
  }
  throw new Error(`Waited in vain for ${what}. Last seen: ${JSON.stringify(last)}`);
}

export type Tab = ReturnType<typeof driveTab>;

/** A person's actions in one tab. Each waits until it can be done, and none waits for a fixed time. */
function driveTab(page: Page) {
  const textsOf = (selector: string) =>
    page.evaluate(
      (selector) =>
        [...document.querySelectorAll(selector)]
          .filter((element) => !element.closest("[inert]"))
          .map((element) => element.textContent),
      selector,
    );

  /** The middle of an enabled element with that text, if a press there would reach it. */
  const pointOn = (selector: string, text: string) =>
    page.evaluate(
      (selector, text) => {
        for (const element of document.querySelectorAll(selector)) {
          if (!element.textContent.includes(text) || element.closest('[aria-disabled="true"]')) continue;
          const { left, top, width, height } = element.getBoundingClientRect();
          const [x, y] = [left + width / 2, top + height / 2];
          if (element.contains(document.elementFromPoint(x, y))) return { x, y };
        }
        return null;
      },
      selector,
      text,
    );

  return {
    page,
    async click(selector: string, text = "", button: "left" | "right" = "left") {
      let before: unknown;
      const point = await until(
        `${selector} "${text}" to stand still and be in reach`,
        async () => {
          // Two frames, so that a slow machine's pause between frames doesn't pass for rest.
          await page.evaluate(
            () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))),
          );
          return pointOn(selector, text);
        },
        (point) => {
          const stands = point !== null && isDeepStrictEqual(point, before);
          before = point;
          return stands;
        },
      );
      if (point) await page.mouse.click(point.x, point.y, { button });
    },
    /** With Ctrl, or on a Mac with Cmd. */
    async shortcut(key: KeyInput) {
      const modifier = process.platform === "darwin" ? "Meta" : "Control";
      await page.keyboard.down(modifier);
      await page.keyboard.press(key);
      await page.keyboard.up(modifier);
    },
    /** The elements that aren't inert have exactly these texts. */
    async expectTexts(selector: string, texts: string[]) {
      await until(
        `${selector} to read ${JSON.stringify(texts)}`,
        () => textsOf(selector),
        (found) => isDeepStrictEqual(found, texts),
      );
    },
    async expectShown(selector: string, text = "") {
      await until(
        `${selector} "${text}"`,
        () => textsOf(selector),
        (found) => found.some((content) => content.includes(text)),
      );
    },
  };
}

export async function openTab(browser: Browser, address: string): Promise<Tab> {
  const page = await browser.newPage();
  page.setDefaultTimeout(STEP_LIMIT_MS);
  await page.goto(address);
  return driveTab(page);
}
