/*
 * Holds the example conversations and the pure arithmetic of the card row. `spatialCardGeometry`
 * places a card for a given moment, and the two target functions decide where a released drag
 * ends. Geometry and paging share `overviewStep`, so a drag of one step moves exactly one card.
 */
import { clamp } from "@/lib/clamp";

/**
 * An entry's index is its page number. `enTitle` and the message texts also serve as React keys,
 * so they must stay unique among their siblings.
 */
export const EXAMPLES = [
  {
    title: "Lista",
    enTitle: "List",
    messages: ["Uva, banana e limão.", "Acrescentar café à lista."],
    enMessages: ["Grapes, bananas and lemons.", "Add coffee to the list."],
  },
  {
    title: "Ideias",
    enTitle: "Ideas",
    messages: ["Uma ideia para desenvolver.", "Voltar a este pensamento depois."],
    enMessages: ["An idea to develop.", "Return to this thought later."],
  },
  {
    title: "Notas",
    enTitle: "Notes",
    messages: ["Uma anotação rápida.", "Cada tela mantém seu rascunho."],
    enMessages: ["A quick note.", "Each screen keeps its draft."],
  },
];

export type SpatialExample = (typeof EXAMPLES)[number];

const OVERVIEW_SHRINK = 0.24;
const OVERVIEW_RADIUS = 28;
const GAP = 16;
const FLING_SECONDS = 0.15;
const FLING_VELOCITY = 600;

/** The distance between the centres of two cards in the overview. */
export const overviewStep = (width: number) => (1 - OVERVIEW_SHRINK) * width + GAP;

export function spatialCardGeometry(
  index: number,
  position: number,
  drag: number,
  progress: number,
  width: number,
) {
  // Progress outside 0 to 1 is clamped, which keeps the scale between 0.76 and 1.
  const share = clamp(progress, 0, 1);
  return {
    scale: 1 - OVERVIEW_SHRINK * share,
    radius: OVERVIEW_RADIUS * share,
    translationX: (index - position) * (width + (overviewStep(width) - width) * share) + drag,
  };
}

/** The card on which a released drag ends; a fling may pass several. */
export function spatialPageTarget(
  position: number,
  translation: number,
  velocity: number,
  step: number,
  count: number,
): number {
  // Guards the division below and a clamp whose upper bound would be -1.
  if (step <= 0 || count <= 0) return 0;
  // From position 1 with step 320, a drag of -100px at velocity -800 counts as -220px, giving 1.69
  // and so page 2.
  return clamp(Math.round(position - (translation + FLING_SECONDS * velocity) / step), 0, count - 1);
}

/**
 * Above 600 the direction alone decides, and downward opens the overview. At 600 or less, half of
 * the way is enough.
 */
export function spatialOverviewTarget(progress: number, velocity: number): boolean {
  return Math.abs(velocity) > FLING_VELOCITY ? velocity > 0 : progress >= 0.5;
}
