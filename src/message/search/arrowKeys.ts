import { type KeyboardEvent, useState } from "react";
import { tabStops } from "@/design/layers/focus";
import { isCompositionKey } from "@/platform/input/textEditing";

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowUp: -1 };

/** For a view with a search field and a list marked `data-arrow-list`: the arrow keys lead from one to the other. */
export function moveByArrowKeys(event: KeyboardEvent<HTMLElement>): void {
  const step = STEPS[event.key];
  if (!step || isCompositionKey(event.nativeEvent) || event.shiftKey || event.altKey || event.metaKey) return;
  const stops = tabStops(event.currentTarget).filter((stop) => stop.matches("input, [data-arrow-list] *"));
  const index = stops.indexOf(event.target as HTMLElement);
  if (index < 0) return;
  event.preventDefault();
  stops[index + step]?.focus({ preventScroll: true });
  stops[index + step]?.scrollIntoView({ block: "nearest" });
}

/**
 * For a list that mounts only the rows near its window. The row that had the focus last stays mounted with its
 * neighbours: else the focus would be lost as soon as the list scrolls on, and no key would lead anywhere.
 */
export function useFocusedRow() {
  const [focused, setFocused] = useState(0);
  return {
    keepMounted: [Math.max(focused - 1, 0), focused, focused + 1],
    rowProps: (index: number) => ({ onFocus: () => setFocused(index) }),
  };
}
