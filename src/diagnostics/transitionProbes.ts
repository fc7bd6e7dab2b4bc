import { monotonicNow, nextFrame } from "@/platform/idle";
import { systemTimers } from "@/platform/timers";
import { diagnostics } from "./diagnostics";
import { renderCounts } from "./performanceProbes";

const AUTO_CLOSE_MS = 6000;
const JANK_MS = 50;

interface TransitionProbe {
  name: string;
  startedAt: number;
  renders: ReadonlyMap<string, number>;
  lastFrame: number;
  frames: number;
  jank: number;
  worst: number;
  cancelFrame(): void;
  cancelAutoClose(): void;
}

let open: TransitionProbe | null = null;

function openProbe(name: string | undefined): TransitionProbe | null {
  return name === undefined || open?.name === name ? open : null;
}

function watchFrames(probe: TransitionProbe): void {
  probe.cancelFrame = nextFrame(() => {
    const now = monotonicNow();
    const gap = now - probe.lastFrame;
    probe.lastFrame = now;
    probe.frames += 1;
    probe.worst = Math.max(probe.worst, gap);
    if (gap > JANK_MS) probe.jank += 1;
    watchFrames(probe);
  });
}

/** Opens a transition; one that is still open is closed and recorded first. */
export function beginTransition(name: string): void {
  endTransition();
  const startedAt = monotonicNow();
  open = {
    name,
    startedAt,
    renders: new Map(renderCounts),
    lastFrame: startedAt,
    frames: 0,
    jank: 0,
    worst: 0,
    cancelFrame() {},
    cancelAutoClose: systemTimers.after(AUTO_CLOSE_MS, () => endTransition()),
  };
  watchFrames(open);
}

/** Records a milestone of the open transition; with a name, only when that one is open. */
export function stepTransition(step: string, name?: string): void {
  const probe = openProbe(name);
  if (probe) diagnostics.duration(`tx_${probe.name}_${step}_ms`, monotonicNow() - probe.startedAt);
}

/** Closes the open transition and records its total; with a name, only when that one is open. */
export function endTransition(name?: string): void {
  const probe = openProbe(name);
  if (!probe) return;
  open = null;
  probe.cancelAutoClose();
  probe.cancelFrame();
  const facts: Record<string, number> = {
    frames: probe.frames,
    jank: probe.jank,
    worst: Math.round(probe.worst),
  };
  for (const [counter, count] of renderCounts) {
    const growth = count - (probe.renders.get(counter) ?? 0);
    if (growth > 0) facts[`r_${counter}`] = growth;
  }
  diagnostics.duration(`tx_${probe.name}_total_ms`, monotonicNow() - probe.startedAt, facts);
}

export function isTransitionOpen(): boolean {
  return open !== null;
}
