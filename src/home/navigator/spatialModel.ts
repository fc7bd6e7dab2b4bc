import { clamp } from "@/lib/clamp";
import type { ConversationRowVM } from "@/repositories/client";
import type { ConversationFilter } from "../list/views";
import { pageTurn } from "../paging";

const CARD_SCALE = 0.78;
const CARD_GAP = 18;
const CARD_RADIUS = 30;

/** The distance from one card to the next in the overview. */
export const spatialStep = (width: number): number => width * CARD_SCALE + CARD_GAP;

/** The deck under a filter. A search by title also finds archived conversations under "all". */
export function spatialConversationRows(
  rows: readonly ConversationRowVM[],
  filter: ConversationFilter,
  matches: ReadonlySet<string> | null,
): ConversationRowVM[] {
  return rows.filter(({ id, pinned, archived }) => {
    if (matches && !matches.has(id)) return false;
    if (filter === "all") return !archived || matches !== null;
    return filter === "archived" ? archived : pinned && !archived;
  });
}

/** The index of the selected card; the first when that conversation isn't in the deck. */
export function spatialSelection(rows: readonly { id: string }[], selectedId: string | null): number {
  return Math.max(
    0,
    rows.findIndex(({ id }) => id === selectedId),
  );
}

/** The card on which a released swipe settles. */
export function spatialPage(
  position: number,
  translation: number,
  velocity: number,
  step: number,
  count: number,
): number {
  if (count <= 0 || step <= 0) return 0;
  return clamp(Math.round(position) + pageTurn(translation, velocity, step), 0, count - 1);
}

/** The frame's size, and what the overview keeps free above and below the cards. */
export interface DeckArea {
  width: number;
  height: number;
  top: number;
  bottom: number;
}

/** Where a card stands between the overview (`progress` 0) and the full screen. It is scaled about its centre. */
export function spatialFrame(
  index: number,
  position: number,
  progress: number,
  { width, height, top, bottom }: DeckArea,
) {
  const zoom = clamp(progress, 0, 1);
  const between = (overview: number, full: number) => overview + (full - overview) * zoom;
  const scale = between(CARD_SCALE, 1);
  const frameHeight = between(Math.max(0, height - top - bottom) / CARD_SCALE, height);
  return {
    scale,
    height: frameHeight,
    radius: between(CARD_RADIUS, 0),
    x: (index - position) * between(spatialStep(width), width),
    y: between(top, 0) - (frameHeight * (1 - scale)) / 2,
  };
}
