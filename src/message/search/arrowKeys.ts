import type { KeyboardEvent } from "react";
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
