import { createStore } from "@/lib/store";
import { monotonicNow, nextFrame } from "@/platform/idle";
import { systemTimers, type Timers } from "@/platform/timers";
import type { Easing } from "../timing";
import { standardCurve } from "./curves";
import { restTimeMs, type Spring, springCurve } from "./spring";

/** Called exactly once: with true at the target, with false when the animation was cut short. */
export type AnimationEnd = (finished: boolean) => void;

/** Milliseconds. */
export interface Timing {
  duration: number;
  easing?: Easing;
  delay?: number;
}

export interface SpringMotion extends Spring {
  /** Units a second at the start, such as a finger's speed at release. */
  velocity?: number;
  overshootClamping?: boolean;
}

/** A number that moves without React. Whatever sets or animates it interrupts the animation before. */
export interface AnimatedValue {
  get(): number;
  set(value: number): void;
  subscribe(listener: () => void): () => void;
  /** A timing of no length arrives, and reports its end, before the call returns. */
  timing(to: number, timing: Timing, onEnd?: AnimationEnd): void;
  spring(to: number, spring: SpringMotion, onEnd?: AnimationEnd): void;
  stop(): void;
}

export interface AnimationClock extends Timers {
  now(): number;
  nextFrame(task: () => void): () => void;
}

export const pageClock: AnimationClock = { ...systemTimers, now: monotonicNow, nextFrame };

/** A hidden tab draws no frames: a timer ends an animation that is overdue by this much. */
export const OVERDUE_MS = 100;

export function createAnimatedValue(initial: number, clock = pageClock): AnimatedValue {
  const value = createStore(initial);
  let running: { cancel(): void; onEnd?: AnimationEnd } | null = null;

  function stop() {
    // The end callback may itself start an animation; the caller that interrupts has the last word.
    while (running) {
      const { cancel, onEnd } = running;
      running = null;
      cancel();
      onEnd?.(false);
    }
  }

  function run(to: number, lengthMs: number, valueAt: (elapsedMs: number) => number, onEnd?: AnimationEnd) {
    const arrive = () => {
      value.set(to);
      onEnd?.(true);
    };
    if (lengthMs <= 0) return arrive();
    const startedAt = clock.now();
    const cancelTimer = clock.after(lengthMs + OVERDUE_MS, finish);
    let cancelFrame = clock.nextFrame(step);
    running = { cancel, onEnd };

    function cancel() {
      cancelTimer();
      cancelFrame();
    }
    function finish() {
      running = null;
      cancel();
      arrive();
    }
    function step() {
      const elapsed = clock.now() - startedAt;
      if (elapsed >= lengthMs) return finish();
      cancelFrame = clock.nextFrame(step);
      value.set(valueAt(elapsed));
    }
  }

  return {
    get: value.getSnapshot,
    subscribe: value.subscribe,
    stop,
    set(next) {
      stop();
      value.set(next);
    },
    timing(to, { duration, easing = standardCurve, delay = 0 }, onEnd) {
      stop();
      const from = value.getSnapshot();
      const valueAt = (ms: number) =>
        ms <= delay ? from : from + (to - from) * easing((ms - delay) / duration);
      run(to, delay + duration, valueAt, onEnd);
    },
    spring(to, spring, onEnd) {
      stop();
      const curve = springCurve(spring, value.getSnapshot() - to, spring.velocity ?? 0);
      run(to, restTimeMs(curve, spring.overshootClamping ?? false), (ms) => to + curve(ms / 1000), onEnd);
    },
  };
}
