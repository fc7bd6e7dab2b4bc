import { systemTimers } from "./timers";

// A screen reader ignores text that arrives together with its live region.
const FILL_DELAY_MS = 100;
const KEEP_MS = 7000;

let region: HTMLElement | undefined;

function liveRegion(): HTMLElement {
  if (region?.isConnected) return region;
  region = document.createElement("div");
  region.setAttribute("aria-live", "polite");
  region.dataset.testid = "announcements";
  region.style.cssText =
    "position: fixed; top: 0; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); white-space: nowrap";
  // Beside the frame, which is inert under a sheet and would silence it.
  document.body.append(region);
  return region;
}

/** Has a screen reader say the text once for every call, also when it equals the last one. */
export function announce(text: string): void {
  if (typeof document === "undefined") return;
  const target = liveRegion();
  const line = document.createElement("div");
  line.textContent = text;
  systemTimers.after(FILL_DELAY_MS, () => target.append(line));
  systemTimers.after(KEEP_MS, () => line.remove());
}
