declare global {
  var watcher: {
    /** Settles once nothing is drawn, animated or about to be. */
    atRest(): Promise<void>;
    /** What has moved or faded since the last call. */
    takeMotions(): string[];
    /** Runs the timers that were held. */
    letTimePass(): void;
  };
}

/**
 * Runs in the page before the app, so it can use nothing from outside its own body. Timers of a second or
 * more are held, or a banner would leave a slow machine's screen before it was looked at.
 */
export function installWatcher(): void {
  const HELD_FROM_MS = 1000;
  /** More values than layout gives an element while it finds its place. */
  const GLIDE_VALUES = 5;
  const ENDLESS_FRAMES = 20_000;
  const page: Window = window;
  const { setTimeout, setInterval, clearTimeout } = page;
  const timers = new Set<unknown>();
  const held = new Map<unknown, () => void>();

  let firingMs: number | null = null;

  function hold(task: () => void, once: boolean): number {
    const id = setTimeout(() => {});
    held.set(id, () => {
      if (once) held.delete(id);
      task();
    });
    return id;
  }
  page.setTimeout = (task: () => void, ms = 0) => {
    if (ms >= HELD_FROM_MS) return hold(task, true);
    const id = setTimeout(() => {
      timers.delete(id);
      firingMs = ms;
      task();
      firingMs = null;
    }, ms);
    // A timer that sets itself again is polling, perhaps for something that a held timer would end.
    if (ms !== firingMs) timers.add(id);
    return id;
  };
  page.setInterval = (task: () => void, ms = 0) =>
    ms >= HELD_FROM_MS ? hold(task, false) : setInterval(task, ms);
  page.clearTimeout = page.clearInterval = (id) => {
    timers.delete(id);
    held.delete(id);
    clearTimeout(id);
  };

  const motions = new Set<string>();
  const note = (target: EventTarget | null) => {
    // A spinner has to turn, whatever the setting.
    if (target instanceof Element && !target.closest('[role="progressbar"]:not([aria-valuenow])'))
      motions.add(target.getAttribute("data-testid") ?? target.classList.value);
  };
  addEventListener("transitionrun", ({ target }) => note(target), true);
  // One of a millisecond only lets an element appear later.
  const isMotion = (target: EventTarget | null) =>
    !(target instanceof Element) || getComputedStyle(target).animationDuration !== "0.001s";
  addEventListener("animationstart", ({ target }) => void (isMotion(target) && note(target)), true);
  const { animate } = Element.prototype;
  Element.prototype.animate = function (...details) {
    const animation = animate.apply(this, details);
    if (animation.effect?.getTiming().duration) note(this);
    return animation;
  };
  let looks = new WeakMap<Node, Set<string>>();
  let restyled = false;
  new MutationObserver((changes) => {
    restyled = true;
    for (const { target } of changes) {
      const { transform, opacity } = (target as HTMLElement).style;
      const seen = (looks.get(target) ?? new Set<string>()).add(transform + opacity);
      looks.set(target, seen);
      if (seen.size >= GLIDE_VALUES) note(target);
    }
  }).observe(document, { subtree: true, attributeFilter: ["style"] });

  // A spinner turns for as long as its work waits, which may be for the person's answer.
  const isOnItsWay = ({ playState, effect }: Animation) =>
    playState === "running" && effect?.getTiming().iterations !== Number.POSITIVE_INFINITY;
  const isBusy = () =>
    restyled ||
    timers.size > 0 ||
    document.fonts.status === "loading" ||
    document.getAnimations().some(isOnItsWay);

  globalThis.watcher = {
    async atRest() {
      for (let quiet = 0, frames = 0; quiet < 3; quiet = isBusy() ? 0 : quiet + 1, frames += 1) {
        if (frames > ENDLESS_FRAMES) throw new Error(`The page never rests: ${[...motions]}`);
        restyled = false;
        await new Promise((drawn) => requestAnimationFrame(drawn));
      }
    },
    takeMotions() {
      const taken = [...motions];
      motions.clear();
      looks = new WeakMap();
      return taken;
    },
    letTimePass() {
      for (const task of [...held.values()]) task();
    },
  };
}
