export const SWIPE_ACTION_WIDTH = 76;
export const SWIPE_FULL_FRACTION = 0.6;

const FLING_VELOCITY = 600;
const FLING_TRAVEL = 16;

export type SwipeOutcome = "delete" | "open" | "close";

/** Whether the drag has come far enough to be felt: past one action or, from the open state, to where it deletes. */
export function swipeArmed(translation: number, width: number, startedOpen: boolean): boolean {
  if (!startedOpen) return translation >= SWIPE_ACTION_WIDTH;
  return width > 0 && translation >= SWIPE_FULL_FRACTION * width;
}

/** What a release does. A closed row never deletes, however far it went. */
export function swipeOutcome(
  translation: number,
  width: number,
  velocity = 0,
  startedOpen = false,
): SwipeOutcome {
  if (startedOpen && swipeArmed(translation, width, true)) return "delete";
  const flung = velocity > FLING_VELOCITY && translation > FLING_TRAVEL;
  return flung || translation >= SWIPE_ACTION_WIDTH / 2 ? "open" : "close";
}
