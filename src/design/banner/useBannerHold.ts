import { type RefObject, useEffect, useState } from "react";
import { listen, together } from "@/lib/listen";
import { observePointer } from "@/platform/input/pointers";

/** Whether a finger rests on the card, or the keyboard's focus is in it. `buttonsKey` changes with its buttons. */
export function useBannerHold(card: RefObject<HTMLElement | null>, buttonsKey: string): boolean {
  const [touched, setTouched] = useState(false);
  const [focused, setFocused] = useState(false);
  useEffect(() => {
    if (!card.current) return;
    const release = () => setTouched(false);
    return observePointer(card.current, () => {
      setTouched(true);
      return { onUp: release, onCancel: release };
    });
  }, [card]);
  useEffect(() => {
    const element = card.current;
    if (!element) return;
    const readFocus = () => setFocused(element.querySelector(":focus-visible") !== null);
    // No event comes when a button is removed while it has the focus.
    readFocus();
    return together(
      listen(element, "focusin", readFocus),
      listen(element, "focusout", () => setFocused(false)),
    );
  }, [card, buttonsKey]);
  return touched || focused;
}
