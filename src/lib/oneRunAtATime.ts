/**
 * Starts `task` at once, unless it is running: all calls made meanwhile share one more run. A command on many
 * conversations emits an event for each, and a read for each would keep the worker busy for seconds. `task` must
 * not reject.
 */
export function oneRunAtATime(task: (isOutdated: () => boolean) => unknown): () => Promise<void> {
  let running: Promise<void> | null = null;
  let outdated = false;

  async function run(): Promise<void> {
    do {
      outdated = false;
      await task(() => outdated);
    } while (outdated);
    running = null;
  }

  return () => {
    outdated = true;
    running ??= run();
    return running;
  };
}
