import { leaveEdits } from "@/design/alerts/leaveEdits";
import { createSignal } from "@/lib/listen";
import type { Store } from "@/lib/store";
import { currentAppLanguage } from "@/strings/language";
import { scanTexts } from "@/strings/web/scan";
import type { ScanPage } from "./scanPages";

interface Scan {
  pages: readonly ScanPage[];
  /** They are on their way into the tray, which goes on whatever the person does. */
  importing: boolean;
}

const NO_SCAN: Scan = { pages: [], importing: false };

/** By conversation. They outlive the panel, which also closes when the app shows something else. */
const scans = new Map<string, Scan>();
const changes = createSignal();

export interface ScannedPages extends Store<Scan> {
  change(pages: readonly ScanPage[]): void;
  /** Lets go of the pages once `store` answers that all are stored. */
  import(store: (pages: readonly ScanPage[]) => Promise<boolean>): Promise<void>;
  /** For whoever closes the panel: asks first if pages would be lost. */
  leave(close: () => void): void;
}

/** The pages that wait to be imported into a conversation. */
export function scannedPages(key: string): ScannedPages {
  const getSnapshot = () => scans.get(key) ?? NO_SCAN;

  function set(changed: Partial<Scan>) {
    const scan = { ...getSnapshot(), ...changed };
    if (scan.pages.length > 0) scans.set(key, scan);
    else scans.delete(key);
    changes.emit();
  }
  const change = (pages: readonly ScanPage[]) => set({ pages });

  return {
    getSnapshot,
    subscribe: changes.subscribe,
    change,
    async import(store) {
      const { pages } = getSnapshot();
      set({ importing: true });
      const stored = await store(pages);
      set({ importing: false, ...(stored && { pages: [] }) });
    },
    leave(close) {
      const { pages, importing } = getSnapshot();
      if (importing) return close();
      const drop = () => {
        change([]);
        close();
      };
      leaveEdits(pages.length > 0, drop, scanTexts(currentAppLanguage().tag).pagesLost);
    },
  };
}
