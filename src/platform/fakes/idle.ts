let now = 0;
const frameTasks = new Set<() => void>();
const idleTasks = new Set<() => void>();

const addTo = (tasks: Set<() => void>) => (task: () => void) => {
  const entry = () => task();
  tasks.add(entry);
  return () => void tasks.delete(entry);
};

function run(tasks: Set<() => void>): void {
  for (const task of [...tasks]) if (tasks.delete(task)) task();
}

export const monotonicNow = () => now;
export const nextFrame = addTo(frameTasks);
export const runAfterInteractions = addTo(idleTasks);
export const beginInteraction = () => () => {};

export const fakeIdle = {
  /** Moves the clock on, then draws one frame. */
  frameAfter(ms: number) {
    now += ms;
    run(frameTasks);
  },
  /** Runs what waits for the interactions to settle. */
  settle: () => run(idleTasks),
};
