import { createGeneration } from "@/lib/generation";
import { together } from "@/lib/listen";
import { createStore, type Store } from "@/lib/store";
import type { PhotoLibrary, PhotoLibraryItem } from "@/media/library/libraryReader";
import type { AppState } from "@/platform/appState";
import type { Timers } from "@/platform/timers";

export type GalleryStatus = "loading" | "ready" | "denied" | "blocked" | "unavailable" | "failed";

export interface GalleryState {
  status: GalleryStatus;
  /** Newest first, each once. */
  items: readonly PhotoLibraryItem[];
  limited: boolean;
  more: boolean;
  loadingMore: boolean;
  /** The items are those of the last time, while the library is listed anew. */
  listing: boolean;
  /** Other items stand in the places now, so a press may be meant for what was there just before. */
  moved: boolean;
}

interface GalleryServices {
  library: Pick<PhotoLibrary, "open" | "list" | "page" | "subscribe">;
  appState: Store<AppState>;
  timers: Timers;
  /** The library was listed anew, so what it no longer has can be dropped elsewhere too. */
  onListed(): void;
}

const LOADING: GalleryState = {
  status: "loading",
  items: [],
  limited: false,
  more: false,
  loadingMore: false,
  listing: false,
  moved: false,
};
/** Copying files into the folder makes a burst of changes. */
const CHANGES_SETTLE_MS = 350;

/** Until then nobody has seen that the items have moved. */
const SEEN_MS = 350;

/** Reads the library page by page for as long as it is active. */
export function createGalleryLoader({ library, appState, timers, onListed }: GalleryServices) {
  const state = createStore(LOADING);
  const loads = createGeneration();
  const pages = createGeneration();
  let active = false;
  let activatedBefore = false;
  let stopWatching: (() => void) | null = null;

  const update = (patch: Partial<GalleryState>) => state.set({ ...state.getSnapshot(), ...patch });
  const refresh = () => load({ ask: false, keep: true });

  function watchChanges(): () => void {
    let cancelTimer = () => {};
    const stop = library.subscribe(() => {
      cancelTimer();
      cancelTimer = timers.after(CHANGES_SETTLE_MS, refresh);
    });
    return together(stop, () => cancelTimer());
  }

  function keepWatching(wanted: boolean) {
    if (!wanted) stopWatching?.();
    stopWatching = wanted ? (stopWatching ?? watchChanges()) : null;
  }

  /** Runs one reading, and takes its answer unless a newer one has begun. */
  async function read(isCurrent: () => boolean, work: () => Promise<Partial<GalleryState>>) {
    const patch = await work().catch(() => ({ status: "failed" as const }));
    if (!isCurrent()) return;
    // A page that is on its way belongs to the items before.
    pages.cancel();
    update({ ...patch, loadingMore: false });
    keepWatching(state.getSnapshot().status === "ready");
  }

  /** As many items as are shown, but at least a page. */
  async function readShown(): Promise<Pick<GalleryState, "items" | "more">> {
    const shown = state.getSnapshot().items.length;
    const items: PhotoLibraryItem[] = [];
    while (true) {
      const { assets, more } = await library.page(items.length);
      items.push(...assets);
      if (!more || items.length >= shown) return { items, more };
    }
  }

  function noteMoves(items: readonly PhotoLibraryItem[]): boolean {
    const moved = state.getSnapshot().items.some(({ id }, place) => id !== items[place]?.id);
    if (moved) timers.after(SEEN_MS, () => update({ moved: false }));
    return moved;
  }

  async function load({ ask, keep }: { ask: boolean; keep: boolean }): Promise<void> {
    if (!active) return;
    const isCurrent = loads.next();
    if (!keep) {
      pages.cancel();
      state.set(LOADING);
    }
    await read(isCurrent, async () => {
      const access = await library.open(ask, isCurrent);
      if (access.status === "denied") return { status: access.canAskAgain ? "denied" : "blocked" };
      if (access.status !== "allowed") return { status: "unavailable" };
      const ready = { status: "ready", limited: access.limited } as const;
      const last = await readShown();
      if (isCurrent() && last.items.length > 0) update({ ...ready, ...last, listing: true });
      await library.list();
      if (!isCurrent()) return {};
      onListed();
      const found = await readShown();
      return { ...ready, ...found, listing: false, moved: noteMoves(found.items) };
    });
  }

  return {
    state,
    /** Lists the library anew, and then shows as many items as before. */
    refresh,
    retry: () => load({ ask: true, keep: false }),

    async next(): Promise<void> {
      const { status, items, more, loadingMore } = state.getSnapshot();
      if (!active || !more || loadingMore || status !== "ready") return;
      update({ loadingMore: true });
      const isCurrent = pages.next();
      await read(isCurrent, async () => {
        const { assets, more } = await library.page(items.length);
        return { items: [...items, ...assets], more };
      });
    },

    /** Only the first time may it ask for the permission. Returns a function that ends it and drops what is under way. */
    activate(): () => void {
      active = true;
      void load({ ask: !activatedBefore, keep: false });
      activatedBefore = true;
      const stopReturns = appState.subscribe(() => appState.getSnapshot() === "active" && void refresh());
      return together(stopReturns, loads.cancel, pages.cancel, () => {
        active = false;
        keepWatching(false);
      });
    },
  };
}

export type GalleryLoader = ReturnType<typeof createGalleryLoader>;
