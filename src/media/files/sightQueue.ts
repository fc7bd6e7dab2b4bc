import { systemTimers } from "@/platform/timers";

/** All that is drawn together has asked by then. */
const GATHER_MS = 30;

interface Waiting {
  isInSight(): boolean;
  work(): Promise<unknown>;
}

/** Runs the jobs for pictures on the screen, so many at once: first what is in sight, and of that what asked last. */
export function createSightQueue(atOnce: number) {
  const waiting: Waiting[] = [];
  let servers = 0;

  async function serve(): Promise<void> {
    for (;;) {
      // None in sight gives -1, which takes the last.
      const [next] = waiting.splice(
        waiting.findLastIndex(({ isInSight }) => isInSight()),
        1,
      );
      if (!next) break;
      await next.work();
    }
    servers -= 1;
  }

  return {
    /** A failure gives null. */
    run<Result>(isInSight: () => boolean, work: () => Promise<Result | null>): Promise<Result | null> {
      return new Promise((resolve) => {
        waiting.push({
          isInSight,
          work: () =>
            work()
              .catch(() => null)
              .then(resolve),
        });
        if (servers === atOnce) return;
        servers += 1;
        systemTimers.after(GATHER_MS, () => void serve());
      });
    },
  };
}
