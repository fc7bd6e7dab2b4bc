import { type FocusEvent, useRef } from "react";
import { useOnChange } from "@/lib/useOnChange";
import { focusedElement, isTextField, observeReachability } from "@/platform/input/focus";
import { frameElement } from "@/platform/window";

/** After Create the drawer closes under a sheet, which can't give the focus back to a button that is gone. */
function giveFocusBack(target: HTMLElement): void {
  const frame = frameElement();
  target.focus({ preventScroll: true });
  if (!frame?.inert) return;
  const stop = observeReachability(frame, () => {
    if (frame.inert) return;
    stop();
    if (!focusedElement()) target.focus({ preventScroll: true });
  });
}

/** Moves the focus into the pane while it is open, and back to where it was among the screens. */
export function usePaneFocus(open: boolean) {
  const pane = useRef<HTMLDivElement>(null);
  const opener = useRef<HTMLElement>(null);
  useOnChange(open, () => {
    if (open) pane.current?.focus({ preventScroll: true });
    else if (opener.current) giveFocusBack(opener.current);
  });

  function noteScreenFocus({ currentTarget, target }: FocusEvent<HTMLElement>) {
    // A screen's sheets report here too, through their portals; and a field would raise the keyboard again.
    if (currentTarget.contains(target) && !isTextField(target)) opener.current = target;
  }
  return [pane, noteScreenFocus] as const;
}
