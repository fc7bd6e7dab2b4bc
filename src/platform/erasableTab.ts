import { createStore, type Store } from "@/lib/store";

/** A tab on an iPhone or iPad, one of Safari on a Mac, or the window in which another app on a phone shows a link. */
export type ErasableTab = "phoneTab" | "macTab" | "insideApp";

/**
 * Safari, and every browser on an iPhone or iPad, erases what a site has stored after seven days of use without a
 * visit. It spares an app that was added to the Home Screen or the Dock, whose storage is another one. What is written
 * in a window inside another app belongs to that app, and no browser finds it.
 *
 * These windows are known by what only their systems have, never by the browser's name, except on Android: there only
 * the name tells a window inside an app. On an iPhone it has no service workers, which only browsers get. These may
 * lack them too at an insecure address, in a private window or in Lockdown Mode, but there no notebook opens.
 */
export function windowKind(): ErasableTab | "addedApp" | "other" {
  const { standalone, serviceWorker, userAgent } = Object(globalThis.navigator) as Partial<Navigator> & {
    standalone?: boolean;
  };
  if (userAgent?.includes("; wv)")) return "insideApp";
  if (standalone) return "addedApp";
  if (standalone === false) return serviceWorker ? "phoneTab" : "insideApp";
  if (!("GestureEvent" in globalThis)) return "other";
  return matchMedia("(display-mode: standalone)").matches ? "addedApp" : "macTab";
}

/** This page's address, to be typed in another browser, which takes one with a port for "http" unless it says more. */
export const typedAddress = (): string => (location.port ? location.origin : location.host);

const keepsData = createStore(false);

/** This tab, if its notes may be lost, else null. `askWhetherKept` brings it up to date. */
export const erasableTab: Store<ErasableTab | null> = {
  subscribe: keepsData.subscribe,
  getSnapshot() {
    const kind = windowKind();
    // Notes that are kept inside another app still can't be found from outside.
    if (kind === "insideApp") return kind;
    return keepsData.getSnapshot() || kind === "addedApp" || kind === "other" ? null : kind;
  },
};

/** Asks whether the browser has promised to keep what is stored, as it may do at any time. Never rejects. */
export async function askWhetherKept(): Promise<void> {
  keepsData.set((await navigator.storage?.persisted?.().catch(() => false)) ?? false);
}
