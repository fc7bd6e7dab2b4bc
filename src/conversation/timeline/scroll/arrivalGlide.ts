import { animateElement } from "@/design/animation/animateElement";
import { durations, easeMessage } from "@/design/timing";
import { recordArrivalGlide } from "@/diagnostics/performanceProbes";
import { monotonicNow } from "@/platform/idle";
import { reduceMotion } from "@/platform/window";
import type { ScrollState } from "./scrollState";

const MOTION = { duration: durations.message, easing: easeMessage };

/** After the jump to a new last row, shows the content where it was and lets it rise into place. */
export function createArrivalGlide({ inputs, metrics }: ScrollState): () => void {
  let last = { from: 0, at: 0, stop() {} };
  return () => {
    const { list, rows, container, settling } = inputs();
    const height = list?.itemLayout(rows.length - 1)?.height ?? 0;
    const reduced = reduceMotion.getSnapshot();
    const runs = !reduced && height > 0;
    recordArrivalGlide(height, {
      ran: Number(runs),
      reduceMotion: Number(reduced),
      rows: rows.length,
      opening: Number(settling),
    });
    if (!runs || !container) return;
    const at = monotonicNow();
    const remainder = last.from * (1 - easeMessage((at - last.at) / MOTION.duration));
    const from = Math.min(remainder + height, 2 * height, metrics.viewportHeight);
    last.stop();
    last = { from, at, stop: animateElement(container, { translate: [`0 ${from}px`, "0 0"] }, MOTION) };
  };
}
