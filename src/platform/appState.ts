import { followedStore, listen, together } from "@/lib/listen";
import type { Store } from "@/lib/store";

/** A browser never reports "inactive"; rules that name it keep it for completeness. */
export type AppState = "active" | "inactive" | "background";

// A page that is being left or frozen can still call itself visible.
let leaving = false;

export const appState: Store<AppState> = followedStore<AppState>(
  () => (leaving || globalThis.document?.visibilityState === "hidden" ? "background" : "active"),
  (changed) => {
    const mark = (value: boolean) => () => {
      leaving = value;
      changed();
    };
    return together(
      listen(globalThis.document, ["visibilitychange", "resume"], mark(false)),
      listen(globalThis.document, "freeze", mark(true)),
      listen(globalThis.window, "pageshow", mark(false)),
      listen(globalThis.window, "pagehide", mark(true)),
      () => {
        leaving = false;
      },
    );
  },
);

/** Calls the listener when another window takes the focus while this one stays visible. */
export function onWindowBlur(listener: () => void): () => void {
  return listen(globalThis.window, "blur", () => listener());
}

export function onWindowFocus(listener: () => void): () => void {
  return listen(globalThis.window, "focus", () => listener());
}
