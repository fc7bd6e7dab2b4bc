export interface Random {
  /** A whole number from 0 up to, not including, the limit. */
  below(limit: number): number;
  pick<T>(choices: readonly T[]): T;
  chance(probability: number): boolean;
  /** Up to `count` different choices. */
  some<T>(choices: readonly T[], count: number): T[];
}

/** The same sequence for the same seed, so that a failure can be run again. */
export function createRandom(seed: number): Random {
  let state = Math.imul(seed, 0x9e3779b1);
  const below = (limit: number) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
  return {
    below,
    pick: <T>(choices: readonly T[]) => choices[below(choices.length)] as T,
    chance: (probability) => below(1000) < probability * 1000,
    some(choices, count) {
      const left = [...choices];
      return Array.from({ length: count }).flatMap(() => left.splice(below(left.length), 1));
    },
  };
}
