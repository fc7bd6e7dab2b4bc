const RELEASE_DISTANCE = 24;
const PULL_LIMIT = 18;

/** The banner follows a finger upwards, and gives way only a little downwards. */
export function draggedOffset(dy: number): number {
  return dy < 0 ? dy : Math.min(PULL_LIMIT, dy / 4);
}

export function swipeOutcome(dy: number, offersUndo: boolean): "dismiss" | "expand" | "stay" {
  if (dy < -RELEASE_DISTANCE) return "dismiss";
  return dy > RELEASE_DISTANCE && offersUndo ? "expand" : "stay";
}
