/*
 * Ties a menu session to the component that calls it: the session is created once, gets a way to
 * let go of the keyboard hold, and is released when the app stops being active or the component
 * unmounts.
 */
import { useEffect, useState } from "react";
import { appState } from "@/platform/appState";
import { type KeyboardHold, releaseKeyboardHold } from "@/surfaces/keyboard/keyboardHold";
import { useKeyboardHold } from "@/surfaces/keyboard/useKeyboardHold";
import type { MessageMenuSession } from "../cell/contexts";
import { createMessageMenuSession } from "./menuSession";
import { type ScreenHeights, traceKeyboard } from "./menuTrace";

/** A screen's one menu session and its one keyboard hold; both keep their identity. */
export function useMessageMenuSession(heights: ScreenHeights): {
  session: MessageMenuSession;
  hold: KeyboardHold;
} {
  const hold = useKeyboardHold();
  // The initializer runs on the first render only, so the session keeps the hold and the `heights`
  // of that render.
  const [session] = useState(() => createMessageMenuSession(() => releaseKeyboardHold(hold), heights));
  useEffect(() => traceKeyboard(session.isMenuOpen), [session]);
  useEffect(() => {
    const stop = appState.subscribe(() => {
      if (appState.getSnapshot() !== "active") session.release("inactive");
    });
    return () => {
      stop();
      session.release("unmount");
    };
  }, [session]);
  return { session, hold };
}
