/*
 * Checks that work put off until idle stays back after a start on the home, and runs once when any
 * of three things ends the hold. Each case supplies its own ending, and a fake clock drives them
 * all.
 */
import { afterEach, expect, test, vi } from "vitest";
import { createStore } from "@/lib/store";
import { runAfterInteractions } from "@/platform/idle";
import type { Router } from "@/platform/routing/router";
import { holdIdleWorkForFirstRows, releaseIdleWork } from "./firstRows";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const at = (pathname: string) => ({ top: { pathname } });
type Place = { set(place: ReturnType<typeof at>): void };

test.each([
  ["the rows are drawn", releaseIdleWork],
  ["the start leads elsewhere", (place: Place) => place.set(at("/intro"))],
  ["no list comes", () => vi.advanceTimersByTime(4000)],
])("idle work waits at a start on the home until %s", (_, end) => {
  vi.useFakeTimers();
  // Puts animation frames on the fake clock, 16 ms each.
  vi.stubGlobal("requestAnimationFrame", (task: () => void) => setTimeout(task, 16));
  const state = createStore(at("/"));
  const work = vi.fn();
  holdIdleWorkForFirstRows({ state } as unknown as Router);
  runAfterInteractions(work);
  // With the 4000 ms of the last case this makes 6000, past the longest hold of 5000.
  vi.advanceTimersByTime(2000);
  expect(work).not.toHaveBeenCalled();
  end(state);
  vi.advanceTimersByTime(600);
  expect(work).toHaveBeenCalledOnce();
});
