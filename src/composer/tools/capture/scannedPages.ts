import { leaveEdits } from "@/design/alerts/leaveEdits";
import { createSignal } from "@/lib/listen";
import type { Store } from "@/lib/store";
import { keepPages, readKeptPages, type ScanPage } from "@/media/tray/keptPages";
import { currentAppLanguage } from "@/strings/language";
import { scanTexts } from "@/strings/web/scan";

interface Scan {
  pages: readonly ScanPage[];
  /** They are on their way into the tray, which goes on whatever the person does. */
  importing: boolean;
  /** Stands for the picture that is being taken. */
  shot: object | null;
}

const NO_SCAN: Scan = { pages: [], importing: false, shot: null };

/** By conversation. They outlive the panel, which also closes when the app shows something else, and the page. */
const scans = new Map<string, Scan>();
const changes = createSignal();

export interface ScannedPages extends Store<Scan> {
  add(pages: readonly ScanPage[], limit: number): void;
  /** Takes a picture, which goes with the pages if they are dropped meanwhile: ask `isWanted` before adding it. */
  shoot(take: (isWanted: () => boolean) => Promise<boolean>): Promise<boolean>;
  drop(page: ScanPage): void;
  /** Lets go of the pages once `store` answers that all are stored. */
  import(store: (pages: readonly ScanPage[]) => Promise<boolean>): Promise<void>;
  /** For whoever closes the panel: asks first if pages would be lost. */
  leave(close: () => void): void;
}

/** The pages that wait to be imported into a conversation. */
export function scannedPages(key: string): ScannedPages {
  if (!scans.has(key)) scans.set(key, { ...NO_SCAN, pages: readKeptPages(key) });
  const getSnapshot = () => scans.get(key) ?? NO_SCAN;

  function set(changed: Partial<Scan>) {
    scans.set(key, { ...getSnapshot(), ...changed });
    if (changed.pages) keepPages(key, () => getSnapshot().pages);
    changes.emit();
  }

  return {
    getSnapshot,
    subscribe: changes.subscribe,
    add(added, limit) {
      const { pages } = getSnapshot();
      set({ pages: [...pages, ...added.slice(0, Math.max(0, limit - pages.length))] });
    },
    drop: (page) => set({ pages: getSnapshot().pages.filter((other) => other !== page) }),
    async shoot(take) {
      const shot = {};
      const isWanted = () => getSnapshot().shot === shot;
      set({ shot });
      const taken = await take(isWanted);
      if (isWanted()) set({ shot: null });
      return taken;
    },
    async import(store) {
      const { pages } = getSnapshot();
      set({ importing: true });
      const stored = await store(pages);
      set({ importing: false, ...(stored && { pages: [] }) });
    },
    leave(close) {
      const { pages, importing, shot } = getSnapshot();
      if (importing) return close();
      const drop = () => {
        set({ pages: [], shot: null });
        close();
      };
      leaveEdits(pages.length > 0 || shot !== null, drop, scanTexts(currentAppLanguage().tag).pagesLost);
    },
  };
}
