import { type KeyboardEvent, type RefObject, useRef } from "react";
import type { VListHandle } from "virtua";

/**
 * Home and End for a list whose rows differ much in height. By itself the browser goes to where the end was when the
 * key was pressed, and that was guessed.
 */
export function useEndKeys(list: RefObject<VListHandle | null>, lastRow: number) {
  const wanted = useRef<"start" | "end" | null>(null);
  const forget = () => {
    wanted.current = null;
  };

  function go() {
    if (wanted.current)
      list.current?.scrollToIndex(wanted.current === "end" ? lastRow : 0, { align: wanted.current });
  }

  return {
    onKeyDown(event: KeyboardEvent) {
      forget();
      const { key, altKey, metaKey, shiftKey } = event;
      if (altKey || shiftKey) return;
      if (key === "Home" || (metaKey && key === "ArrowUp")) wanted.current = "start";
      else if (key === "End" || (metaKey && key === "ArrowDown")) wanted.current = "end";
      else return;
      event.preventDefault();
      go();
    },
    /** Chromium still adds what was left of the way of a Page Up or Page Down. */
    onScrollEnd() {
      go();
      forget();
    },
    onPointerDown: forget,
    onWheel: forget,
  };
}
