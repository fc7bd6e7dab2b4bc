/** Tells whether the work that holds it is still the newest. */
export type IsCurrent = () => boolean;

/** Drops late answers: work takes a token when it starts and asks it before using what it waited for. */
export interface Generation {
  /** Starts new work; all earlier tokens are no longer current. */
  next(): IsCurrent;
  /** A token for work that belongs to the running generation and supersedes nothing. */
  current(): IsCurrent;
  /** Ends the running generation, for instance when its screen goes away. */
  cancel(): void;
}

export function createGeneration(): Generation {
  let count = 0;
  const tokenOf = (taken: number) => () => taken === count;
  return {
    next: () => tokenOf(++count),
    current: () => tokenOf(count),
    cancel() {
      count += 1;
    },
  };
}
