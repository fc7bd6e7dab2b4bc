export interface ListChange {
  /** Previous top minus new top, by id: a row with a positive shift starts its glide from below. */
  shifts: ReadonlyMap<string, number>;
  entering: ReadonlySet<string>;
}

type Heights = ReadonlyMap<string, number>;

const GLIDE_CHANGE_LIMIT = 3;
const ASSUMED_ROW_HEIGHT = 84;
const LEAST_SHIFT = 1;

/** Every change without motion is this one record, so that nothing is drawn again on its account. */
export const NO_CHANGE: ListChange = { shifts: new Map(), entering: new Set() };

function topsOf(ids: readonly string[], heights: Heights): Map<string, number> {
  const tops = new Map<string, number>();
  let top = 0;
  for (const id of ids) {
    tops.set(id, top);
    top += heights.get(id) ?? ASSUMED_ROW_HEIGHT;
  }
  return tops;
}

/** How rows move between two orders. Filling, emptying and more than three added or removed rows don't move. */
export function listChange(
  previous: readonly string[],
  next: readonly string[],
  heights: Heights,
): ListChange {
  if (previous.length === 0 || next.length === 0) return NO_CHANGE;
  const before = topsOf(previous, heights);
  const after = topsOf(next, heights);
  const added = next.filter((id) => !before.has(id));
  const removed = previous.filter((id) => !after.has(id));
  if (added.length + removed.length > GLIDE_CHANGE_LIMIT) return NO_CHANGE;

  const shifts = new Map<string, number>();
  for (const [id, top] of after) {
    const shift = (before.get(id) ?? top) - top;
    if (Math.abs(shift) >= LEAST_SHIFT) shifts.set(id, shift);
  }
  return shifts.size === 0 && added.length === 0 ? NO_CHANGE : { shifts, entering: new Set(added) };
}

export function reorderShifts(previous: readonly string[], next: readonly string[], heights: Heights) {
  return listChange(previous, next, heights).shifts;
}
