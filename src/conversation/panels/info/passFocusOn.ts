import type { RefCallback } from "react";
import { tabStops } from "@/design/layers/focus";
import { listen, together } from "@/lib/listen";
import { focusedElement, observeReachability } from "@/platform/input/focus";
import { frameElement } from "@/platform/window";

function watch(page: HTMLElement): () => void {
  let last: { control: HTMLElement; place: number } | null = null;
  function note({ target }: FocusEvent) {
    const control = target as HTMLElement;
    last = { control, place: tabStops(page).indexOf(control) };
  }
  function pass() {
    if (!last || last.control.isConnected || focusedElement() || page.closest("[inert]")) return;
    const stops = tabStops(page);
    stops[Math.min(last.place, stops.length - 1)]?.focus({ preventScroll: true });
  }
  return together(
    listen(page, "focusin", note),
    observeReachability(page, pass),
    observeReachability(frameElement() ?? page, pass, { subtree: false }),
  );
}

/**
 * For a page whose rows can go. When one goes that has the focus, or that a layer was to give it back to, the control
 * that is in its place then gets it.
 */
export const passFocusOn: RefCallback<HTMLElement> = (page) => (page ? watch(page) : undefined);
