const REVEAL_MAX_SCREEN_FRACTION = 0.8;

/** Kept free above the keyboard, and under the panel's body. */
const GAP = 12;
const FIELD_AND_FILTERS = 52 + 48;
export const ROW = 64;
export const COUNT_LINE = 26;
const EMPTY_BODY = 84;

interface Room {
  windowHeight: number;
  /** The safe area's inset. */
  top: number;
  keyboardHeight: number;
  /** The smallest height that the caller accepts; it wins over every limit. */
  floor: number;
}

/** The largest height that a revealed panel may take. */
export function revealPanelCap({ windowHeight, top, keyboardHeight, floor }: Room): number {
  const base = Math.floor(windowHeight * REVEAL_MAX_SCREEN_FRACTION) - top;
  const aboveKeyboard = keyboardHeight > 0 ? windowHeight - keyboardHeight - top - GAP : base;
  return Math.max(0, floor, Math.min(base, aboveKeyboard));
}

export function searchPanelHeight(hitCount: number, room: Room): number {
  const body = hitCount > 0 ? hitCount * ROW + COUNT_LINE : EMPTY_BODY;
  return Math.max(room.floor, Math.min(revealPanelCap(room), FIELD_AND_FILTERS + body + GAP));
}
