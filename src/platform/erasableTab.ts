import { createStore, type Store } from "@/lib/store";

/** A tab on an iPhone or iPad, or of Safari on a Mac. */
export type ErasableTab = "phoneTab" | "macTab";

/**
 * Safari, and every browser on an iPhone or iPad, erases what a site has stored after seven days of use without a
 * visit. It spares an app that was added to the Home Screen or the Dock, whose storage is another one.
 *
 * These windows are known by what only their systems have, never by the browser's name.
 */
export function windowKind(): ErasableTab | "addedApp" | "other" {
  const { standalone } = Object(globalThis.navigator) as { standalone?: boolean };
  if (standalone !== undefined) return standalone ? "addedApp" : "phoneTab";
  if (!("GestureEvent" in globalThis)) return "other";
  return matchMedia("(display-mode: standalone)").matches ? "addedApp" : "macTab";
}

const keepsData = createStore(false);

/** This tab, if the browser may erase its notes, else null. `askWhetherKept` brings it up to date. */
export const erasableTab: Store<ErasableTab | null> = {
  subscribe: keepsData.subscribe,
  getSnapshot() {
    const kind = windowKind();
    return keepsData.getSnapshot() || kind === "addedApp" || kind === "other" ? null : kind;
  },
};

/** Asks whether the browser has promised to keep what is stored, as it may do at any time. Never rejects. */
export async function askWhetherKept(): Promise<void> {
  keepsData.set((await navigator.storage?.persisted?.().catch(() => false)) ?? false);
}
