/*
 * Models a focus on one message as a pure state machine with pure layout arithmetic beside it. The
 * reducer goes from dock through entering and focused to leaving and back to dock, and its
 * generation ties the end of an animation to the transition that began it. The geometry places the
 * raised composer, and the floating copy's frame is interpolated from the message's place towards
 * the spot that the geometry gives.
 */
import type { Rect } from "@/platform/window";
import { createMemoryDrafts } from "../memoryDrafts";

export const THOUGHT_FOCUS_LAB_ID = "thought-focus-composer-lab";
/** How far the composer rises in a focus. */
export const FOCUS_LAB_LIFT = 24;

export const LAB_MESSAGES = [
  {
    id: "lab-1",
    pt: "Quero dar mais espaço às ideias antes de organizar tudo.",
    en: "I want to give ideas more room before organizing everything.",
  },
  {
    id: "lab-2",
    pt: "Uma conversa pode guardar o caminho do pensamento, não só a conclusão.",
    en: "A conversation can hold the path of a thought, as well as its conclusion.",
  },
  {
    id: "lab-3",
    pt: "Voltar a uma mensagem e continuar daqui.",
    en: "Come back to a message and continue from here.",
  },
];

export const createThoughtFocusLabDrafts = () => createMemoryDrafts("Thought Focus lab has no Edit action");

export interface FocusLabTarget {
  id: string;
  text: string;
  kind: "reply" | "continue";
  /** Where the message stood on the canvas at the opening. */
  origin: Rect;
  /** The heights at that moment. */
  atEntry: { keyboard: number; composer: number };
}

export interface FocusLabState {
  phase: "dock" | "entering" | "focused" | "leaving";
  target: FocusLabTarget | null;
  /**
   * Rises by one with each accepted open or close, and stays the same when a transition settles.
   */
  generation: number;
}

export type FocusLabAction =
  { type: "open"; target: FocusLabTarget } | { type: "close" } | { type: "settled"; generation: number };

export const DOCKED_FOCUS_LAB: FocusLabState = { phase: "dock", target: null, generation: 0 };

export function reduceFocusLab(state: FocusLabState, action: FocusLabAction): FocusLabState {
  const { phase, generation } = state;
  switch (action.type) {
    case "open":
      return phase === "dock"
        ? { phase: "entering", target: action.target, generation: generation + 1 }
        : state;
    case "close":
      // A close is accepted while still entering. The target stays, so that the copy's frame can
      // be computed on the way back.
      return phase === "dock" || phase === "leaving"
        ? state
        : { ...state, phase: "leaving", generation: generation + 1 };
    case "settled":
      // An open from generation 0 gives 1, and a close before it settles gives 2; a late settled
      // action with 1 then changes nothing.
      if (action.generation !== generation) return state;
      if (phase === "entering") return { ...state, phase: "focused" };
      return phase === "leaving" ? { phase: "dock", target: null, generation } : state;
  }
}

export interface FocusLabLayout {
  canvasHeight: number;
  /** From 0 to minus the keyboard's height. */
  keyboardHeight: number;
  bottomInset: number;
  headerBottom: number;
  composerHeight: number;
  contextHeight: number;
}

/** Where the raised composer and the floating copy above it stand. */
export function focusLabGeometry(layout: FocusLabLayout) {
  const covered = Math.max(0, -layout.keyboardHeight);
  const baseBottom = covered > 0 ? covered + 8 : Math.max(8, layout.bottomInset);
  // With a canvas of 800, a keyboard offset of -300 and a composer of 60, baseBottom is 308 and
  // the top is 800 - 308 - 24 - 60 = 408.
  const composerTop = layout.canvasHeight - baseBottom - FOCUS_LAB_LIFT - layout.composerHeight;
  const maxContextHeight = Math.max(0, composerTop - layout.headerBottom - 64);
  return {
    composerTop,
    maxContextHeight,
    targetTop: composerTop - 32 - Math.min(layout.contextHeight, maxContextHeight),
  };
}

/** The frame of the floating copy, on its way from the message's place to the composer. */
export function floatingFrame(
  { origin, atEntry }: FocusLabTarget,
  layout: FocusLabLayout,
  windowWidth: number,
  progress: number,
) {
  const { targetTop, maxContextHeight } = focusLabGeometry(layout);
  const between = (from: number, to: number) => from + (to - from) * progress;
  const width = Math.min(origin.width, windowWidth - 40);
  // The start follows what has changed since the opening: a composer grown by 20 lifts it by 20,
  // while the keyboard's change counts fully at progress 0 and not at all at 1.
  const sourceTop =
    origin.y -
    (layout.composerHeight - atEntry.composer) +
    (layout.keyboardHeight - atEntry.keyboard) * (1 - progress);
  return {
    width,
    left: between(origin.x, windowWidth - 20 - width),
    top: between(sourceTop, targetTop),
    maxHeight: Math.max(0, between(origin.height, maxContextHeight)),
  };
}
