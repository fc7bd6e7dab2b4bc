import { createAnimatedValue, pageClock } from "@/design/animation/animatedValue";
import { together } from "@/lib/listen";
import { appState } from "@/platform/appState";
import type { SurfaceEvent, SurfaceReport, SurfaceSource } from "./events";
import type { SurfaceInputs } from "./hostProps";
import type { SurfacePresentation } from "./protocol";

const FOLLOW_MS = 220;
/** The time that the owner has to follow a commit. */
const RESYNC_DELAY_MS = 250;
const RESYNC_MS = 180;
const STEP_INTERVAL_MS = 50;

export type MotionInputs = Pick<
  SurfaceInputs & SurfacePresentation,
  | "contextId"
  | "surface"
  | "open"
  | "reducedMotion"
  | "progressEvents"
  | "snapThreshold"
  | "velocityThreshold"
> & {
  onEvent(event: SurfaceEvent): void;
  /** Reports every arrival at a rest, also at the one that was reported last. */
  repeatsRests?: boolean;
};

const stateOf = (open: boolean) => (open ? "open" : "closed");

export type FallbackMotion = ReturnType<typeof createFallbackMotion>;

/** Moves a surface between closed (0) and open (1) and reports it. It always comes to rest where the owner says. */
export function createFallbackMotion(startsOpen: boolean, latest: () => MotionInputs, clock = pageClock) {
  const progress = createAnimatedValue(startsOpen ? 1 : 0, clock);
  let drag: { start: number; startOpen: boolean } | null = null;
  let reportedRest: boolean | null = null;
  let seq = 0;
  let connected = false;
  let cancelResync = () => {};

  const tenths = () => Math.round(progress.get() * 10) / 10;

  function emit(report: SurfaceReport) {
    const { contextId, surface, onEvent, progressEvents } = latest();
    if (!connected || (report.kind === "progress" && progressEvents !== "coarse")) return;
    onEvent({ ...report, contextId, surface, seq: ++seq });
  }

  function settled(open: boolean, source: SurfaceSource) {
    if (reportedRest === open && !latest().repeatsRests) return;
    reportedRest = open;
    emit({ kind: open ? "open" : "close", source });
  }

  function moveTo(open: boolean, source: SurfaceSource, lengthMs = FOLLOW_MS) {
    const duration = latest().reducedMotion ? 0 : lengthMs;
    progress.timing(open ? 1 : 0, { duration }, (finished) => finished && settled(open, source));
  }

  /** A finger keeps the surface; the end of its drag looks at the owner again. */
  function follow(lengthMs?: number) {
    if (!drag) moveTo(latest().open, "prop", lengthMs);
  }

  function commit(open: boolean, source: SurfaceSource) {
    cancelResync();
    cancelResync = clock.after(RESYNC_DELAY_MS, () => latest().open !== open && follow(RESYNC_MS));
    emit({ kind: "commit", from: stateOf(!open), to: stateOf(open), source });
  }

  function commitByGesture(open: boolean) {
    commit(open, "gesture");
    moveTo(open, "gesture");
  }

  function finishDrag(destination: boolean | null, velocity: number) {
    if (!drag) return;
    const { startOpen } = drag;
    drag = null;
    emit({ kind: "progress", phase: "end", progress: tenths(), velocity });
    if (destination !== null && destination !== startOpen) return commitByGesture(destination);
    emit({ kind: "cancel", state: stateOf(startOpen) });
    // Not `startOpen`: the owner may have changed its mind under the finger.
    const { open } = latest();
    moveTo(open, open === startOpen ? "gesture" : "prop");
  }

  function leaveApp() {
    const { open } = latest();
    cancelResync();
    progress.stop();
    if (drag) emit({ kind: "cancel", state: stateOf(open) });
    drag = null;
    progress.set(open ? 1 : 0);
    settled(open, "system");
  }

  function reportSteps(): () => void {
    let seen = tenths();
    let reportedAt = Number.NEGATIVE_INFINITY;
    return progress.subscribe(() => {
      if (tenths() === seen) return;
      seen = tenths();
      if (clock.now() - reportedAt < STEP_INTERVAL_MS) return;
      reportedAt = clock.now();
      emit({ kind: "progress", phase: "step", progress: seen });
    });
  }

  return {
    progress,
    follow: () => follow(),
    tap: () => commitByGesture(false),
    back: () => commit(false, "system-back"),

    beginDrag() {
      progress.stop();
      drag = { start: progress.get(), startOpen: latest().open };
      emit({ kind: "progress", phase: "begin", progress: tenths(), velocity: 0 });
    },
    /** `share` is the way made since the press, in whole travels, towards open. */
    moveDrag(share: number) {
      if (drag) progress.set(Math.min(1, Math.max(0, drag.start + share)));
    },
    /** `opening` is the sign of a velocity that opens. */
    endDrag(velocity: number, opening: 1 | -1) {
      const { velocityThreshold, snapThreshold } = latest();
      const flung = Math.abs(velocity) > velocityThreshold;
      finishDrag(flung ? velocity * opening > 0 : progress.get() >= snapThreshold, velocity);
    },
    cancelDrag: () => finishDrag(null, 0),

    /** Events go out until the returned function is called. */
    connect(): () => void {
      connected = true;
      return together(
        () => {
          connected = false;
          drag = null;
          cancelResync();
          progress.stop();
        },
        reportSteps(),
        appState.subscribe(() => appState.getSnapshot() !== "active" && leaveApp()),
      );
    },
  };
}
