import { type RefObject, useEffect, useLayoutEffect } from "react";
import { focusedElement } from "@/platform/input/focus";

/**
 * Keeps the focus on the selected card, unless a control of the navigator or a layer above has it. `changes` is
 * whatever may take the focused element away.
 */
export function useDeckFocus(root: RefObject<HTMLElement | null>, active: boolean, changes: string): void {
  useLayoutEffect(() => {
    if (!active) return;
    const opener = focusedElement();
    const screen = root.current?.closest<HTMLElement>("[data-place]");
    const giveBack = () => (opener?.isConnected ? opener : screen)?.focus({ preventScroll: true });
    // After the commit, in which the home stops being inert.
    return () => queueMicrotask(giveBack);
  }, [root, active]);

  useEffect(() => {
    const element = root.current;
    const focused = focusedElement();
    if (!active || !element) return;
    const held =
      focused?.closest("[popover]") || (element.contains(focused) && !focused?.closest("[data-deck]"));
    if (held && focused !== element) return;
    (element.querySelector<HTMLElement>('[aria-current="true"]') ?? element).focus({ preventScroll: true });
  }, [root, active, changes]);
}
