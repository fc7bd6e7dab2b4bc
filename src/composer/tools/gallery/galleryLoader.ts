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
}

interface GalleryServices {
  library: Pick<PhotoLibrary, "open" | "page" | "subscribe" | "has">;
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
};
/** Copying files into the folder makes a burst of changes. */
const CHANGES_SETTLE_MS = 350;

function joined(first: readonly PhotoLibraryItem[], second: readonly PhotoLibraryItem[]) {
  const listed = new Set(first.map(({ id }) => id));
  return [...first, ...second.filter(({ id }) => !listed.has(id))];
}

/** Reads the library page by page for as long as it is active. */
export function createGalleryLoader({ library, appState, timers, onListed }: GalleryServices) {
  const state = createStore(LOADING);
  const loads = createGeneration();
  let active = false;
  let activatedBefore = false;
  let reading = false;
  let offset = 0;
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
    reading = true;
    const patch = await work().catch(() => ({ status: "failed" as const }));
    if (!isCurrent()) return;
    reading = false;
    update({ ...patch, loadingMore: false });
    keepWatching(state.getSnapshot().status === "ready");
  }

  async function load({ ask, keep }: { ask: boolean; keep: boolean }): Promise<void> {
    if (!active) return;
    const isCurrent = loads.next();
    if (!keep) state.set(LOADING);
    await read(isCurrent, async () => {
      const access = await library.open(ask, isCurrent);
      if (access.status === "denied") return { status: access.canAskAgain ? "denied" : "blocked" };
      if (access.status !== "allowed") return { status: "unavailable" };
      const { assets, more } = await library.page(0);
      if (!isCurrent()) return {};
      offset = assets.length;
      onListed();
      const items = joined(assets, state.getSnapshot().items.filter(library.has));
      return { status: "ready", limited: access.limited, items, more };
    });
  }

  return {
    state,
    /** Reads the first page again; what was scrolled in stays below it. */
    refresh,
    retry: () => load({ ask: true, keep: false }),

    async next(): Promise<void> {
      const { status, more } = state.getSnapshot();
      if (reading || !active || !more || status !== "ready") return;
      const isCurrent = loads.current();
      const reads = read(isCurrent, async () => {
        const { assets, more } = await library.page(offset);
        if (isCurrent()) offset += assets.length;
        return { items: joined(state.getSnapshot().items, assets), more };
      });
      update({ loadingMore: true });
      await reads;
    },

    /** Only the first time may it ask for the permission. Returns a function that ends it and drops what is under way. */
    activate(): () => void {
      active = true;
      void load({ ask: !activatedBefore, keep: false });
      activatedBefore = true;
      const stopReturns = appState.subscribe(() => appState.getSnapshot() === "active" && void refresh());
      return together(stopReturns, loads.cancel, () => {
        active = false;
        reading = false;
        keepWatching(false);
      });
    },
  };
}

export type GalleryLoader = ReturnType<typeof createGalleryLoader>;
