export type Dice = ReturnType<typeof createDice>;

/** Random choices that are the same for the same seed. */
export function createDice(seed: number) {
  let state = seed >>> 0;
  function fraction(): number {
    state = (state + 0x6d2b79f5) >>> 0;
    let bits = Math.imul(state ^ (state >>> 15), state | 1);
    bits ^= bits + Math.imul(bits ^ (bits >>> 7), bits | 61);
    return ((bits ^ (bits >>> 14)) >>> 0) / 2 ** 32;
  }
  const below = (limit: number) => Math.floor(fraction() * limit);
  return {
    below,
    chance: (probability: number) => fraction() < probability,
    /** One of a list that isn't empty. */
    pick: <Item>(items: readonly Item[]) => items[below(items.length)] as Item,
    /** Up to `count` different items. */
    some<Item>(items: readonly Item[], count: number): Item[] {
      const left = [...items];
      return Array.from({ length: count }).flatMap(() => left.splice(below(left.length), 1));
    },
  };
}
