import type { MouseEvent } from "react";

const TOOLS = "[data-text-tools]";

/** For the outer element of any of the tools. A press between their buttons leaves the caret in the field. */
export const textToolsArea = {
  "data-text-tools": "",
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
  // On some systems the menu key opens the browser's menu only when it is let go, and by then here.
  onContextMenu: (event: MouseEvent) => event.preventDefault(),
};

export const isInTextTools = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest(TOOLS) !== null;

/** Moves the focus to the first control of the tools on screen. */
export function focusTextTools(page: Document): void {
  page
    .querySelector<HTMLElement>(`${TOOLS} button:not([aria-disabled="true"])`)
    ?.focus({ preventScroll: true });
}
