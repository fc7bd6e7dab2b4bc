import { SINGLE_MAX } from "@/message/attachmentFacts";

export const MAX_MEDIA_TILES = 4;
export const MAX_FILE_ROWS = 3;
export const GRID_GAP = 3;

const PAIR_SIDE = (SINGLE_MAX - GRID_GAP) / 2;
/** The tiles of a grid of several, by how many share the row. */
export const ROW_TILES = {
  1: { width: SINGLE_MAX, height: 149 },
  2: { width: PAIR_SIDE, height: PAIR_SIDE },
};

export interface Radii {
  tl: number;
  tr: number;
  br: number;
  bl: number;
}

export const uniformRadii = (radius: number): Radii => ({ tl: radius, tr: radius, br: radius, bl: radius });

export const borderRadius = ({ tl, tr, br, bl }: Radii): string => `${tl}px ${tr}px ${br}px ${bl}px`;

/** How many tiles each row holds. */
export function planMediaRows(count: number): (1 | 2)[] {
  const plans: (1 | 2)[][] = [[], [1], [2], [1, 2]];
  return plans[count] ?? [2, 2];
}

/** The overflow counts the last tile too, which it covers. */
export function planMediaGrid(count: number) {
  return {
    rows: planMediaRows(count),
    visible: Math.min(count, MAX_MEDIA_TILES),
    overflow: count > MAX_MEDIA_TILES ? count - (MAX_MEDIA_TILES - 1) : 0,
  };
}

/** The block's outer corners take the tile radius, its bottom ones only with `roundBottom`. */
export function tileRadii(
  rows: readonly number[],
  place: { row: number; column: number },
  tileRadius: number,
  roundBottom: boolean,
): Radii {
  const corner = (isOuter: boolean) => (isOuter ? tileRadius : Math.min(8, tileRadius));
  const top = place.row === 0;
  const bottom = roundBottom && place.row === rows.length - 1;
  const left = place.column === 0;
  const right = place.column + 1 === rows[place.row];
  return {
    tl: corner(top && left),
    tr: corner(top && right),
    br: corner(bottom && right),
    bl: corner(bottom && left),
  };
}

/** What a file's badge says: "PDF", or "READ" for a README. */
export const fileBadgeText = (name: string): string =>
  [...name.slice(name.lastIndexOf(".") + 1)].slice(0, 4).join("").toUpperCase();
