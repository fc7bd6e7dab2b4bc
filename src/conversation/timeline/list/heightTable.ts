const ESTIMATED_HEIGHT = 80;

export interface RowSize {
  height: number;
  /** The part of the height that stands above the row's body, such as a date. */
  lead: number;
}

export interface RowRange {
  first: number;
  last: number;
}

/** Where every row stands, counted from the first row's top. A row that was never measured has an estimate. */
export interface HeightTable {
  keys(): readonly string[];
  setKeys(keys: readonly string[]): void;
  /** -1 for a key that isn't in the list. */
  indexOf(key: string): number;
  /** Undefined until the row has been measured. */
  sizeOf(key: string): RowSize | undefined;
  setSize(key: string, size: RowSize): void;
  /** The index after the last one gives the height of all rows. */
  topOf(index: number): number;
  heightOf(index: number): number;
  total(): number;
  /** The row that holds this height; the first or the last for one outside, -1 without rows. */
  indexAt(y: number): number;
}

export function createHeightTable(): HeightTable {
  let keys: readonly string[] = [];
  let indices = new Map<string, number>();
  const sizes = new Map<string, RowSize>();
  let heights: number[] = [];
  const tops = [0];
  /** The running sums are right up to this index. */
  let summed = 0;

  function topOf(index: number): number {
    for (; summed < index; summed++) tops[summed + 1] = (tops[summed] ?? 0) + (heights[summed] ?? 0);
    return tops[index] ?? 0;
  }

  return {
    keys: () => keys,
    setKeys(next) {
      keys = next;
      indices = new Map(keys.map((key, index) => [key, index]));
      for (const key of sizes.keys()) if (!indices.has(key)) sizes.delete(key);
      heights = keys.map((key) => sizes.get(key)?.height ?? ESTIMATED_HEIGHT);
      summed = 0;
    },
    indexOf: (key) => indices.get(key) ?? -1,
    sizeOf: (key) => sizes.get(key),
    setSize(key, size) {
      const index = indices.get(key);
      if (index === undefined) return;
      sizes.set(key, size);
      heights[index] = size.height;
      summed = Math.min(summed, index);
    },
    topOf,
    heightOf: (index) => heights[index] ?? 0,
    total: () => topOf(keys.length),
    indexAt(y) {
      let low = 0;
      let high = keys.length - 1;
      while (low < high) {
        const middle = Math.ceil((low + high) / 2);
        if (topOf(middle) <= y) low = middle;
        else high = middle - 1;
      }
      return high;
    },
  };
}
