/*
 * Defines what a surface can report and checks, at run time, that an event fits the host that
 * receives it. `reconcileSurfaceEvent` takes the last accepted sequence number and returns the
 * next one to keep, or null for an event that must be dropped; it holds no state, so the caller
 * stores the number. `surfaceTelemetry` reduces a report to the fields of a trace.
 */
import type { SurfaceName } from "./protocol";

/**
 * The first four lists give both the types below and the values that `isWellFormed` accepts, so an
 * addition to one of them widens both.
 */
const STATES = ["closed", "open"] as const;
const SOURCES = ["gesture", "system-back", "accessibility", "prop", "system"] as const;
const PHASES = ["begin", "step", "end"] as const;
const ACTIONS = ["unsupported-prop", "host-unavailable", "error"] as const;
const FRAME_FIELDS = ["width", "height", "safeTop", "safeBottom", "safeLeft", "safeRight"] as const;

export type SurfaceState = (typeof STATES)[number];
export type SurfaceSource = (typeof SOURCES)[number];
export type SurfaceFrame = Record<(typeof FRAME_FIELDS)[number], number>;

/** What happened. A commit only asks: the owner accepts it by setting `open`. "open" and "close" report a rest. */
export type SurfaceReport =
  | { kind: "commit"; from: SurfaceState; to: SurfaceState; source: SurfaceSource }
  | { kind: "cancel"; state: SurfaceState }
  | { kind: "open"; source: SurfaceSource }
  | { kind: "close"; source: SurfaceSource }
  | {
      kind: "progress";
      phase: (typeof PHASES)[number];
      progress: number;
      velocity?: number;
      frame?: SurfaceFrame;
    }
  | { kind: "nativeAction"; action: (typeof ACTIONS)[number] };

export type SurfaceEvent<Kind extends SurfaceReport["kind"] = SurfaceReport["kind"]> = Extract<
  SurfaceReport,
  { kind: Kind }
> & { contextId: string; surface: SurfaceName; seq: number };

function isWellFormed(event: SurfaceReport): boolean {
  switch (event.kind) {
    case "commit":
      return STATES.includes(event.from) && STATES.includes(event.to) && SOURCES.includes(event.source);
    case "cancel":
      return STATES.includes(event.state);
    case "open":
    case "close":
      return SOURCES.includes(event.source);
    case "progress": {
      const { phase, progress, velocity } = event;
      // `Number.isFinite` refuses NaN and also a numeric string, which a plain comparison would
      // let through.
      const inRange = Number.isFinite(progress) && progress >= 0 && progress <= 1;
      return PHASES.includes(phase) && inRange && (velocity === undefined || Number.isFinite(velocity));
    }
    case "nativeAction":
      return ACTIONS.includes(event.action);
    default:
      return false;
  }
}

/** The event's sequence number when it is valid for this host, else null. */
export function reconcileSurfaceEvent(
  contextId: string,
  lastSeq: number,
  event: SurfaceEvent,
  surface: SurfaceName = "lab-sidebar",
): number | null {
  const isOurs = event.contextId === contextId && event.surface === surface;
  // Gaps and a repeat of the last number pass: after 3, both 3 and 5 are accepted and 2 is not.
  // `Math.max` keeps 0 out while `lastSeq` is still 0.
  const inOrder = Number.isSafeInteger(event.seq) && event.seq >= Math.max(1, lastSeq);
  return isOurs && inOrder && isWellFormed(event) ? event.seq : null;
}

function wholeFrame(frame: SurfaceFrame | undefined): { frame?: SurfaceFrame } {
  // One missing or non-finite field drops the whole frame. The empty object then adds no `frame`
  // key when spread.
  if (!frame || !FRAME_FIELDS.every((field) => Number.isFinite(frame[field]))) return {};
  return { frame: Object.fromEntries(FRAME_FIELDS.map((field) => [field, frame[field]])) as SurfaceFrame };
}

/** What the diagnostic trace keeps of an event. */
export function surfaceTelemetry(event: SurfaceReport) {
  switch (event.kind) {
    case "progress": {
      const { progress, velocity, phase, frame } = event;
      return { progress, velocity: velocity ?? 0, gestureState: phase, ...wholeFrame(frame) };
    }
    case "commit":
      return { state: event.to, gestureState: "complete" };
    case "cancel":
      return { state: event.state, gestureState: "cancel" };
    case "open":
    case "close":
      return { state: event.kind === "open" ? "open" : "closed", gestureState: "settled" };
    default:
      return { state: "unavailable", gestureState: "idle" };
  }
}
