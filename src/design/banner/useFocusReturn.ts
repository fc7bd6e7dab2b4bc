import { type RefObject, useEffect, useRef } from "react";
import { listen } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { focusedElement } from "@/platform/input/focus";

/** Returns a function that gives the focus back to where it came into the card from; call it before the buttons go. */
export function useFocusReturn(card: RefObject<HTMLElement | null>): () => void {
  const origin = useRef<HTMLElement | null>(null);
  useEffect(
    () =>
      listen<FocusEvent>(card.current, "focusin", ({ relatedTarget }) => {
        const from = relatedTarget as HTMLElement | null;
        if (!card.current?.contains(from)) origin.current = from;
      }),
    [card],
  );
  return useLatestCallback(() => {
    if (card.current?.contains(focusedElement())) origin.current?.focus({ preventScroll: true });
  });
}
