/** Runs jobs in their order, so many at once. Those who ask for the same key meanwhile share its job; a failure gives null. */
export function createJobChain<Result>(atOnce = 1) {
  const inFlight = new Map<unknown, Promise<Result | null>>();
  /** The last one at the end. */
  let latest: readonly Promise<unknown>[] = Array(atOnce).fill(Promise.resolve());
  return {
    /** How many jobs wait or run. */
    length: () => inFlight.size,
    run(key: unknown, work: () => Promise<Result | null>): Promise<Result | null> {
      const shared = inFlight.get(key);
      if (shared) return shared;
      const job = Promise.resolve(latest[0])
        .then(work)
        .catch(() => null)
        .finally(() => inFlight.delete(key));
      inFlight.set(key, job);
      latest = [...latest.slice(1), job];
      return job;
    },
  };
}
