import { useEffect, useState, useSyncExternalStore } from "react";
import { keyboard } from "@/platform/keyboard/keyboard";

function reportedHeight(): number {
  const height = keyboard.height();
  return Number.isFinite(height) ? Math.max(0, height) : 0;
}

/** Calls back with the height each time the keyboard has finished appearing or disappearing. */
export function onKeyboardSettled(listener: (height: number, visible: boolean) => void): () => void {
  return keyboard.subscribe(({ type, height }) => {
    if (type === "didShow") listener(Math.max(0, height), true);
    else if (type === "didHide") listener(0, false);
  });
}

/** The keyboard's height once it has finished moving; 0 while it is hidden. */
export function useKeyboardHeight(): number {
  const [height, setHeight] = useState(() => (keyboard.isVisible() ? reportedHeight() : 0));
  useEffect(() => onKeyboardSettled((settled) => setHeight(settled)), []);
  return height;
}

/** Rises as soon as a keyboard is on its way, and falls only once it has gone. Not redrawn frame by frame. */
export function useSheetKeyboardHeight(): number {
  return Math.max(useKeyboardHeight(), useSyncExternalStore(keyboard.subscribe, reportedHeight));
}
