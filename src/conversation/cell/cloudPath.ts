/** How far the cloud's scallops stand out from its box. */
export const CLOUD_BUMP = 5;

const SCALLOP_LENGTH = 15;

type Point = readonly [x: number, y: number];

const written = (...values: number[]) => values.map((value) => Math.round(value * 100) / 100).join(" ");

function scallops([fromX, fromY]: Point, [toX, toY]: Point): string {
  const length = Math.hypot(toX - fromX, toY - fromY);
  // Whole scallops share the edge evenly: a length of 30 gives 2, and 40 gives round(2.67) = 3.
  const count = Math.max(2, Math.round(length / SCALLOP_LENGTH));
  // An arc needs a radius of at least half its chord; 0.56 keeps just above that, so a chord of 15
  // gets 8.4.
  const radius = (0.56 * length) / count;
  return Array.from({ length: count }, (_, index) => {
    const share = (index + 1) / count;
    return `A${written(radius, radius, 0, 0, 1, fromX + (toX - fromX) * share, fromY + (toY - fromY) * share)}`;
  }).join("");
}

/** The outline of a thought cloud of this size, as path data. */
export function cloudPath(width: number, height: number, bump = CLOUD_BUMP): string {
  // Keeps the right edge beyond the left one: a width of 8 would put it at 3, left of 5, so it
  // becomes 6.
  const right = Math.max(bump + 1, width - bump);
  const bottom = Math.max(bump + 1, height - bump);
  // The edges run clockwise, which together with the sweep flag of 1 makes the arcs bulge
  // outwards.
  const edges = [
    scallops([bump, bump], [right, bump]),
    scallops([right, bump], [right, bottom]),
    scallops([right, bottom], [bump, bottom]),
    scallops([bump, bottom], [bump, bump]),
  ];
  return `M${written(bump, bump)}${edges.join("")}Z`;
}
