/** Runs jobs one after another. Those who ask for the same key meanwhile share its job; a failure gives null. */
export function createJobChain<Result>() {
  const inFlight = new Map<unknown, Promise<Result | null>>();
  let last: Promise<unknown> = Promise.resolve();
  return {
    /** How many jobs wait or run. */
    length: () => inFlight.size,
    run(key: unknown, work: () => Promise<Result | null>): Promise<Result | null> {
      const shared = inFlight.get(key);
      if (shared) return shared;
      const job = last
        .then(work)
        .catch(() => null)
        .finally(() => inFlight.delete(key));
      inFlight.set(key, job);
      last = job;
      return job;
    },
  };
}
