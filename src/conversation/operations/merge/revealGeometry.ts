export const CARD_SCALE = 0.94;
export const SLOT_INSET = 10;

const LEAST_FRACTION = 0.24;
export const FULL_FRACTION = 0.62;

interface Room {
  height: number;
  insets: { top: number; bottom: number };
}

/**
 * How far the conversation is lifted for a content of this height, and where the uncovered slot begins.
 * Null takes all the room there is.
 */
export function revealGeometry({ height, insets }: Room, contentHeight: number | null) {
  // The card shrinks about its middle, which uncovers this much at its lower edge without any lift.
  const freed = ((1 - CARD_SCALE) / 2) * height;
  const available = Math.max(1, height - insets.top - insets.bottom);
  const needed =
    contentHeight && height > 0
      ? (contentHeight + insets.bottom + 2 * SLOT_INSET - freed) / available
      : FULL_FRACTION;
  const fraction = Math.min(FULL_FRACTION, Math.max(LEAST_FRACTION, needed));
  return { fraction, slotTop: Math.max(0, height - available * fraction - freed) + SLOT_INSET };
}
