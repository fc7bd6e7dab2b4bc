import { type ShownBanner, showBanner } from "@/design/banner/banners";
import { sharingNeedsFreshTap } from "@/platform/share";
import { systemTimers } from "@/platform/timers";
import { currentAppLanguage } from "@/strings/language";
import { exportTexts } from "@/strings/web/export";
import { askForFreshTap } from "./freshTap";

/** A quicker export would only flash its banner. */
const LONG_EXPORT_MS = 500;

let lastExport = 0;

export interface LateShare {
  /** Waits for another tap where the browser demands one, and answers false if none came. */
  whenWritten(file: File): Promise<boolean>;
  end(): void;
}

/** Call it when a file that will be shared begins to be written. `running` is shown if that takes long. */
export function startLateShare(running: string): LateShare {
  const topic = `export-${++lastExport}`;
  let banner: ShownBanner | undefined;
  const cancelBanner = systemTimers.after(LONG_EXPORT_MS, () => {
    banner = showBanner({ topic, text: running, busyLabel: running, lifetimeMs: 0 });
  });
  function end(): void {
    cancelBanner();
    banner?.close();
  }
  return {
    end,
    async whenWritten(file) {
      end();
      const text = exportTexts(currentAppLanguage().tag).ready;
      return !sharingNeedsFreshTap(file) || askForFreshTap({ topic, text }, file);
    },
  };
}
