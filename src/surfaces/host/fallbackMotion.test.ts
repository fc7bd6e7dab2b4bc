/*
 * Tests the script-driven motion without drawing anything, under fake timers and a fake app state.
 * `restingSurface` plays the owner: it connects a motion, lets it come to its first rest, and
 * returns helpers that drag, change the owner's props and collect the outcome. An outcome is the
 * list of reported events as strings, followed by the final progress.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { fakeAppState } from "@/platform/fakes/appState";
import { systemTimers } from "@/platform/timers";
import { createFallbackMotion, type MotionInputs } from "./fallbackMotion";

vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function restingSurface(open: boolean, more?: Partial<MotionInputs>) {
  const events: string[] = [];
  const owner: MotionInputs = {
    ...{ contextId: "a", surface: "lab-sidebar", open, reducedMotion: false },
    ...{ snapThreshold: 0.5, velocityThreshold: 600, ...more },
    // A string is the context and sequence number, then the report's values in the order in which
    // the motion writes its keys, so reordering those keys would break the expectations.
    onEvent: ({ contextId, surface: _, seq, ...report }) =>
      events.push([contextId + seq, ...Object.values(report)].join(" ")),
  };
  const clock = {
    ...systemTimers,
    now: Date.now,
    nextFrame: (task: () => void) => systemTimers.after(10, task),
  };
  const motion = createFallbackMotion(open, () => owner, clock);
  const disconnect = motion.connect();
  const update = (change: Partial<MotionInputs>) => {
    Object.assign(owner, change);
    motion.follow();
  };
  const drag = (share: number) => {
    motion.beginDrag();
    motion.moveDrag(share);
  };
  const outcome = () => {
    vi.runAllTimers();
    return [...events.splice(0), motion.progress.get()];
  };
  motion.follow();
  // The first rest uses up number 1, so the tests' own events begin at 2.
  expect(outcome()[0]).toBe(open ? "a1 open prop" : "a1 close prop");
  return { motion, update, drag, outcome, disconnect };
}

test("a refused drag rests open, then returns to the owner", () => {
  const { motion, drag, outcome } = restingSurface(false);
  drag(0.6);
  motion.endDrag(0, 1);
  // The release at 0.6 passes the threshold of 0.5 and commits. The owner doesn't follow, so 250
  // ms after the commit the motion turns back.
  expect(outcome()).toEqual(["a2 commit closed open gesture", "a3 open gesture", "a4 close prop", 0]);
});

test("a followed drag rests once, under the context of that moment", () => {
  const { motion, update, drag, outcome } = restingSurface(false);
  drag(0.6);
  motion.endDrag(0, 1);
  update({ open: true, contextId: "b" });
  expect(outcome()).toEqual(["a2 commit closed open gesture", "b3 open prop", 1]);
});

test.each([
  [-700, "a2 commit open closed gesture"],
  [-500, "a2 cancel open"],
])("a release at %i px/s from 0.9 gives %s", (velocity, first) => {
  // At -700 the speed exceeds the threshold of 600, so its sign decides and the surface closes. At
  // -500 the position of 0.9 decides; the surface was open before, so that is a cancel.
  const { motion, drag, outcome } = restingSurface(true);
  drag(-0.1);
  motion.endDrag(velocity, 1);
  expect(outcome()[0]).toBe(first);
});

test.each(["released", "taken away"])(
  "a drag %s without a commit goes where the owner went meanwhile",
  (how) => {
    const { motion, update, drag, outcome } = restingSurface(true);
    drag(-0.1);
    update({ open: false });
    // The share counts from the press, so this gives 0.8, not 0.7, and the position alone would
    // leave the surface open.
    motion.moveDrag(-0.2);
    if (how === "released") motion.endDrag(0, 1);
    else motion.cancelDrag();
    expect(outcome()).toEqual(["a2 cancel open", "a3 close prop", 0]);
  },
);

test("leaving the app ends a drag at once, and its finger moves nothing more", () => {
  const { motion, drag, outcome } = restingSurface(false);
  drag(0.8);
  fakeAppState.set("background");
  fakeAppState.set("active");
  motion.moveDrag(0.9);
  motion.endDrag(0, 1);
  expect(outcome()).toEqual(["a2 cancel closed", 0]);
});

test("progress comes in tenths, at most every 50 ms, and nothing comes after the end", () => {
  const { motion, drag, outcome, disconnect } = restingSurface(false, { progressEvents: "coarse" });
  drag(0.25);
  motion.moveDrag(0.42);
  motion.endDrag(30, 1);
  disconnect();
  // 0.25 rounds to 0.3 and goes out at once; 0.42 comes at the same fake time, within 50 ms, so
  // 0.4 first appears in the end report.
  const reports = [
    "a2 progress begin 0 0",
    "a3 progress step 0.3",
    "a4 progress end 0.4 30",
    "a5 cancel closed",
  ];
  expect(outcome()).toEqual([...reports, 0.42]);
});
