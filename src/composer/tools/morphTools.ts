import { type AnimatedValue, createAnimatedValue, pageClock } from "@/design/animation/animatedValue";
import { settleSpring } from "@/design/timing";
import { createStore, type Store } from "@/lib/store";
import { reduceMotion } from "@/platform/window";

export interface MorphToolsState {
  /** What the person last asked for. */
  target: "closed" | "tools";
  /** The layer is on screen: from the first open until a close has settled. */
  mounted: boolean;
  /** Counts the changes of `target`, and so names the current open or close. */
  generation: number;
}

export type MorphToolsAction = { type: "toggle" | "close" } | { type: "settled"; generation: number };

export const CLOSED_TOOLS: MorphToolsState = { target: "closed", mounted: false, generation: 0 };

export const MORPH_SPRING = { ...settleSpring, overshootClamping: true };
const FORCED_SETTLE_MS = 700;

/** Gives the very same record when nothing changes. */
export function reduceMorphTools(state: MorphToolsState, action: MorphToolsAction): MorphToolsState {
  if (action.type === "settled") {
    const endsClose = action.generation === state.generation && state.target === "closed" && state.mounted;
    return endsClose ? { ...state, mounted: false } : state;
  }
  const target = action.type === "close" || state.target === "tools" ? "closed" : "tools";
  return target === state.target ? state : { target, mounted: true, generation: state.generation + 1 };
}

export interface MorphTools {
  state: Store<MorphToolsState>;
  /** 0 is the button, 1 the open surface. */
  progress: AnimatedValue;
  toggle(): void;
  close(): void;
  /** Ends whatever moves; the tools are closed afterwards. */
  dispose(): void;
}

/** Opens and closes the tools. An interrupted movement goes on from where it stands. */
export function createMorphTools(clock = pageClock, isReduced = reduceMotion.getSnapshot): MorphTools {
  const state = createStore(CLOSED_TOOLS);
  const progress = createAnimatedValue(0, clock);
  let cancelForcedSettle = () => {};

  function settle({ target, generation }: MorphToolsState) {
    cancelForcedSettle();
    progress.set(target === "tools" ? 1 : 0);
    state.set(reduceMorphTools(state.getSnapshot(), { type: "settled", generation }));
  }

  function change(type: "toggle" | "close") {
    const next = reduceMorphTools(state.getSnapshot(), { type });
    if (next === state.getSnapshot()) return;
    cancelForcedSettle();
    state.set(next);
    if (isReduced()) return settle(next);
    // By a timer, because a hidden page draws no frames.
    if (next.target === "closed") cancelForcedSettle = clock.after(FORCED_SETTLE_MS, () => settle(next));
    progress.spring(next.target === "tools" ? 1 : 0, MORPH_SPRING, (finished) => finished && settle(next));
  }

  return {
    state,
    progress,
    toggle: () => change("toggle"),
    close: () => change("close"),
    dispose() {
      change("close");
      settle(state.getSnapshot());
    },
  };
}
