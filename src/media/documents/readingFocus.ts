import { focusedElement } from "@/platform/input/focus";

/**
 * Gives a document's box the focus, so that the keys scroll it. A control that somebody has focused keeps it; what
 * lies around the box, or has just been covered, doesn't.
 */
export function takeReadingFocus(box: HTMLElement): void {
  const focused = focusedElement();
  if (!focused || focused.contains(box) || focused.closest("[inert]")) box.focus({ preventScroll: true });
}
