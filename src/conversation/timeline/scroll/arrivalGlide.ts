import { animateElement } from "@/design/animation/animateElement";
import { durations, easeMessage } from "@/design/timing";
import { recordArrivalGlide } from "@/diagnostics/performanceProbes";
import { monotonicNow } from "@/platform/idle";
import { reduceMotion } from "@/platform/window";
import type { ScrollState } from "./scrollState";

const MOTION = { duration: durations.message, easing: easeMessage };

/** After the rows have jumped to a new end, shows them where they were and lets them ease into place. */
export function createArrivalGlide({ inputs, metrics }: ScrollState) {
  let last = { from: 0, at: 0, stop() {} };

  /** `rise` is how far the rows have jumped upwards; it adds to what is left of the glide before. */
  function absorb(rise: number, most = Number.POSITIVE_INFINITY) {
    const { container } = inputs();
    if (!container) return;
    const at = monotonicNow();
    const remainder = last.from * (1 - easeMessage((at - last.at) / MOTION.duration));
    const from = Math.min(remainder + rise, most, metrics.viewportHeight);
    last.stop();
    last = { from, at, stop: animateElement(container, { translate: [`0 ${from}px`, "0 0"] }, MOTION) };
  }

  return {
    absorb,
    /** The footer may have changed too: the events in it have moved into the new row, and the composer was emptied. */
    toNewRow(footerGrowth: number) {
      const { list, rows, settling } = inputs();
      const height = list?.itemLayout(rows.length - 1)?.height ?? 0;
      const reduced = reduceMotion.getSnapshot();
      const runs = !reduced && height > 0;
      recordArrivalGlide(height, {
        ran: Number(runs),
        reduceMotion: Number(reduced),
        rows: rows.length,
        opening: Number(settling),
      });
      if (runs) absorb(height + footerGrowth, 2 * height);
    },
  };
}
