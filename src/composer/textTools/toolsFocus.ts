import type { KeyboardEvent, MouseEvent } from "react";
import { focusNeighbour, tabStops } from "@/design/layers/focus";

const TOOLS = "[data-text-tools]";

/** For the outer element of any of the tools. A press between their buttons leaves the caret in the field. */
export const textToolsArea = {
  "data-text-tools": "",
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
  // On some systems the menu key opens the browser's menu when it is released. By then the focus is here.
  onContextMenu: (event: MouseEvent) => event.preventDefault(),
};

export const isInTextTools = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest(TOOLS) !== null;

/** The left and right arrows go round a toolbar's buttons. */
export function moveBetweenTools(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== "ArrowRight" && event.key !== "ArrowLeft") return;
  event.preventDefault();
  focusNeighbour(tabStops(event.currentTarget), event.key === "ArrowRight" ? 1 : -1);
}

/** Moves the focus to the first control of the tools on screen. */
export function focusTextTools(page: Document): void {
  page
    .querySelector<HTMLElement>(`${TOOLS} button:not([aria-disabled="true"])`)
    ?.focus({ preventScroll: true });
}
