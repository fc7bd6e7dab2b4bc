/*
 * Holds the surfaces lab's state in a store and offers the actions that change it. Changes merge
 * into the latest snapshot, and the component tree reads the result. Host events come in through
 * record, which counts them, follows accepted commits and keeps a short trace. Two timers run
 * beside this, one for a series of cycles and one for a remount, and both are stopped when the app
 * leaves the active state or the connection ends.
 */
import { together } from "@/lib/listen";
import { createStore } from "@/lib/store";
import { appState } from "@/platform/appState";
import { systemTimers } from "@/platform/timers";
import type { ColorScheme } from "@/platform/window";
import { type SurfaceEvent, surfaceTelemetry } from "@/surfaces/host/events";
import type { SurfaceImplementation } from "@/surfaces/host/hostProps";
import { getFocusSurfaceQaMode, setFocusSurfaceQaMode } from "@/surfaces/host/nativeViews";
import { NATIVE_SURFACE_CAPABILITIES, type SurfaceName } from "@/surfaces/host/protocol";

/**
 * One cycle is an opening and a closing, so a run takes 20 ticks of 650 ms, or 13 seconds.
 */
export const CYCLES = 10;
const TICK_MS = 650;
const REMOUNT_MS = 300;
const TRACE_LENGTH = 12;
const CHOICES = ["auto", "fallback", "baseline"] as const;

const START = {
  open: false,
  surface: "lab-sidebar" as SurfaceName,
  directionUp: false,
  /** The key of the host. */
  generation: 1,
  hostMounted: true,
  choice: "auto" as (typeof CHOICES)[number],
  implementation: "fallback" as SurfaceImplementation,
  forcesReducedMotion: false,
  forcesReducedTransparency: false,
  gestures: true,
  refusesCommits: false,
  observesProgress: true,
  /** Null follows the app's theme. */
  material: null as ColorScheme | null,
  text: "Texto sintético do laboratório",
  counter: 0,
  mounts: 0,
  rejected: 0,
  commits: 0,
  cancels: 0,
  cycles: 0,
  openSettles: 0,
  closedSettles: 0,
  trace: [] as string[],
};

type Counter =
  "counter" | "mounts" | "rejected" | "commits" | "cancels" | "cycles" | "openSettles" | "closedSettles";

/**
 * Progress and nativeAction are left out, so they reach the trace without being counted.
 */
const COUNTERS: Partial<Record<SurfaceEvent["kind"], Counter>> = {
  commit: "commits",
  cancel: "cancels",
  open: "openSettles",
  close: "closedSettles",
};

/**
 * Steps through a list in a circle: after "baseline" comes index 3 % 3 = 0, "auto". An item that
 * isn't in the list leads to the first one.
 */
const after = <Item>(list: readonly Item[], item: Item) =>
  list[(list.indexOf(item) + 1) % list.length] as Item;

export type SurfacesBench = ReturnType<typeof createSurfacesBench>;
export type BenchState = ReturnType<SurfacesBench["state"]["getSnapshot"]>;

/** The state of the surfaces lab, which outlives each of its hosts. */
export function createSurfacesBench(timers = systemTimers) {
  const state = createStore({ ...START, qaMode: getFocusSurfaceQaMode() });
  const now = state.getSnapshot;
  // Merges into the snapshot of this moment, so several calls in one handler build on each other
  // instead of losing changes.
  const set = (changes: Partial<ReturnType<typeof now>>) => state.set({ ...now(), ...changes });
  const count = (counter: Counter) => set({ [counter]: now()[counter] + 1 });
  let stopCycles = () => {};
  let stopRemount = () => {};

  /** Whatever a person does to the host ends a run of cycles. */
  function act(changes: Parameters<typeof set>[0]) {
    stopCycles();
    set(changes);
  }

  // Schedules one tick at a time: even ticks open, odd ones close and count a cycle, and tick 20
  // ends the run. Each step stores its own canceller, so stopCycles always refers to the pending
  // tick.
  function cycleFrom(tick: number) {
    if (tick === 2 * CYCLES) return;
    stopCycles = timers.after(TICK_MS, () => {
      const open = tick % 2 === 0;
      set({ open });
      if (!open) count("cycles");
      cycleFrom(tick + 1);
    });
  }

  // Remounts the host at once, because cancelling a pending remount would otherwise leave it
  // unmounted for good.
  function stopTimers() {
    stopRemount();
    act({ hostMounted: true });
  }

  return {
    state,
    set,
    count,
    setOpen: (open: boolean) => act({ open }),
    nextChoice: () => act({ choice: after(CHOICES, now().choice) }),
    // The new generation is the host's key, so the next surface starts in a fresh, closed host.
    nextSurface() {
      const { surface, generation } = now();
      act({ open: false, generation: generation + 1, surface: after(NATIVE_SURFACE_CAPABILITIES, surface) });
    },
    // The reset goes through act, which also ends an earlier run before the new one starts from
    // tick 0.
    runCycles() {
      act({ cycles: 0, openSettles: 0, closedSettles: 0, open: false });
      cycleFrom(0);
    },
    // Takes the host away and brings it back 300 ms later under a new key. The generation is read
    // when the timer fires, so changes made in between are kept.
    remount() {
      act({ hostMounted: false });
      stopRemount = timers.after(REMOUNT_MS, () =>
        set({ generation: now().generation + 1, hostMounted: true }),
      );
    },
    // The setting lives outside the bench, so it is written there as well as into the state that
    // the label shows.
    toggleQaMode() {
      const qaMode = now().qaMode === "current" ? "candidate" : "current";
      setFocusSurfaceQaMode(qaMode);
      set({ qaMode });
    },
    record(event: SurfaceEvent) {
      const counter = COUNTERS[event.kind];
      if (counter) count(counter);
      // A refused commit leaves open as it was, so the host reports a change that its props don't
      // follow.
      if (event.kind === "commit" && !now().refusesCommits) set({ open: event.to === "open" });
      set({ trace: [...now().trace, JSON.stringify(surfaceTelemetry(event))].slice(-TRACE_LENGTH) });
    },
    /** Follows the app's state until the returned function is called. */
    connect: () =>
      together(
        appState.subscribe(() => appState.getSnapshot() !== "active" && stopTimers()),
        stopTimers,
      ),
  };
}
