import axeCore from "axe-core";
import type { Page } from "playwright-core";
import { darkColors, lightColors } from "@/design/theme/colorRoles";

declare const axe: typeof axeCore;

/** Text and its ground, where the fixed palette leaves them under 4.5 : 1. */
const PALETTE_MISSES = [
  ...(["surface", "surfacePressed", "accentSoft", "bubbleSecondary"] as const).map((ground) => [
    lightColors.accent,
    lightColors[ground],
  ]),
  [darkColors.textOnAccent, darkColors.accent],
].map((pair) => pair.join(" on ").toLowerCase());

async function runAxe(only?: string[]) {
  const { violations } = await axe.run({
    resultTypes: ["violations"],
    preload: false,
    elementRef: true,
    selectors: false,
    ...(only && { runOnly: only }),
  });
  // The rule takes all the text in a control for its label. One with several texts, such as a row, is called by
  // its title; its spoken name leaves out initials and glyphs, and puts the rest in an order that suits the ear.
  function isCalledByItsTitle(control?: HTMLElement): boolean {
    // biome-ignore lint/performance/useDomNodeTextContent: the lines as they are drawn are what counts
    const texts = control?.innerText.split("\n") ?? [];
    const title = texts.find((text) => /\p{L}{3}/u.test(text));
    return texts.length > 1 && title !== undefined && control?.ariaLabel?.includes(title) === true;
  }
  // The intro's mock-ups are pictures of the app, some of them dimmed on purpose; its words stand beside them.
  const isPicture = (text?: HTMLElement) =>
    text?.closest('[data-testid="intro-scenes"] [aria-hidden="true"]');
  return violations.flatMap(({ id, nodes }) =>
    nodes
      .filter(({ element }) => id !== "label-content-name-mismatch" || !isCalledByItsTitle(element))
      .filter(({ element }) => id !== "color-contrast" || !isPicture(element))
      .map(({ html, any: [check], failureSummary }) => ({
        id,
        html: html.slice(0, 160),
        fault: id === "color-contrast" ? `${check?.data.fgColor} on ${check?.data.bgColor}` : failureSummary,
      })),
  );
}

/** What axe-core finds with all of its default rules, or only with some: one entry for each element. */
export async function axeFindings(page: Page, only?: string[]): Promise<string[]> {
  // The server's policy forbids a script element.
  if (await page.evaluate(() => !("axe" in window))) await page.evaluate(axeCore.source);
  return (await page.evaluate(runAxe, only))
    .filter(({ fault = "" }) => !PALETTE_MISSES.includes(fault))
    .map(({ id, fault, html }) => `${id}: ${fault?.replace(/\s+/g, " ")} ${html}`);
}

/** The controls that lie beyond the window's edge, where no scrolling brings them in. */
export function unreachableControls(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const scrolls = (pane: Element | null, overflow: "overflowX" | "overflowY"): boolean =>
      pane !== null &&
      (/auto|scroll/.test(getComputedStyle(pane)[overflow]) || scrolls(pane.parentElement, overflow));
    return [...document.querySelectorAll("button, input, textarea, [tabindex='0']")]
      .filter((control) => {
        if (control.closest("[inert]") || !control.checkVisibility({ visibilityProperty: true }))
          return false;
        const { left, top, right, bottom } = control.getBoundingClientRect();
        return (
          ((left < -1 || right > innerWidth + 1) && !scrolls(control.parentElement, "overflowX")) ||
          ((top < -1 || bottom > innerHeight + 1) && !scrolls(control.parentElement, "overflowY"))
        );
      })
      .map((control) => `out of reach: ${control.outerHTML.slice(0, 200)}`);
  });
}
