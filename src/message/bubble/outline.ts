export type BubbleTail = "left" | "right";

/** The side of the tail's square box, whose bottom is the bubble's. */
export const TAIL_SIZE = 23;
/** How far that box overhangs the bubble's side. */
export const TAIL_ROOM = 11;

/** The right-hand tail in its box. */
export const BUBBLE_TAIL_PATH = "M0 0h11v10c0 5 3.5 8.5 11 9-5 4.5-14 5-22-1V0Z";

/** A bubble's body and tail as one path, in the bubble's own coordinates. */
export function bubbleOutline(
  width: number,
  height: number,
  radius: number,
  tail?: BubbleTail | null,
): string {
  const r = Math.max(0, Math.min(radius, width / 2, height / 2));
  const arcTo = (x: number, y: number) => `A${r} ${r} 0 0 1 ${x} ${y}`;
  const body =
    `M${r} 0H${width - r}${arcTo(width, r)}V${height - r}${arcTo(width - r, height)}` +
    `H${r}${arcTo(0, height - r)}V${r}${arcTo(r, 0)}Z`;
  if (!tail) return body;

  const top = height - TAIL_SIZE;
  const inset = TAIL_SIZE - TAIL_ROOM;
  if (tail === "right")
    return `${body}M${width - inset} ${top}h11v10c0 5 3.5 8.5 11 9-5 4.5-14 5-22-1V${top}Z`;
  // Mirrored and then reversed, so that it winds like the body and the two leave no hole where they overlap.
  return `${body}M${inset} ${top}v18c-8 6-17 5.5-22 1 7.5-.5 11-4 11-9V${top}Z`;
}
