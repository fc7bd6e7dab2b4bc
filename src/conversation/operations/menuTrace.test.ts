/*
 * Runs a menu session and the keyboard trace together, on fake timers and a fake keyboard. With
 * the trace off nothing may be measured or scheduled; with it on, one full menu cycle is read back
 * from the records and summed up.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  clearGeometryTrace,
  geometryTraceRecords,
  setGeometryTraceEnabled,
} from "@/diagnostics/geometryTrace";
import { summarizeMenuCycles } from "@/diagnostics/menuCycles";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { createMessageMenuSession } from "./menuSession";
import { traceKeyboard } from "./menuTrace";

vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));
vi.mock("@/platform/idle", () => import("@/platform/fakes/idle"));

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "info").mockImplementation(() => {});
  fakeKeyboard.reset();
  clearGeometryTrace();
});
afterEach(() => {
  // The switch is shared by the tests, and the first one relies on finding it off.
  setGeometryTraceEnabled(false);
  vi.useRealTimers();
});

const openSession = () =>
  createMessageMenuSession(() => {}, { viewportHeight: () => 700, dockHeight: () => 72 });

test("while the trace is off a menu and the keyboard measure nothing and start no timer", () => {
  const session = openSession();
  const stop = traceKeyboard(session.isMenuOpen);
  const measure = vi.fn();
  session.onMenuOpen(measure);
  fakeKeyboard.show(300);
  expect([measure.mock.calls.length, vi.getTimerCount()]).toEqual([0, 0]);
  stop();
});

test("a cycle records how far its bubble went and what the keyboard did, and is settled before the action", () => {
  setGeometryTraceEnabled(true);
  const session = openSession();
  const stop = traceKeyboard(session.isMenuOpen);
  // The same object is changed in place, so each measurement sees the bubble where it is at that
  // time: 500, then 200, then 500 again. That makes a distance of 300 and a settled position of
  // 500.
  const bubble = { x: 0, y: 500, width: 100, height: 40 };
  session.onMenuOpen(() => bubble);
  fakeKeyboard.show(300);
  bubble.y = 200;
  // Time for the samples taken every 100 ms, and just enough for the keyboard's settled records at
  // 400 ms.
  vi.advanceTimersByTime(400);
  bubble.y = 500;
  session.onMenuClose();
  // No frame is awaited after the close, so the settled position has to come from the action
  // itself.
  session.onMenuAction("reply");

  const records = geometryTraceRecords();
  expect(summarizeMenuCycles(records)).toMatchObject([
    { pass: false, settledY: 500, maxDeltaY: 300, keyboardChanges: 2, viewportBefore: 700 },
  ]);
  expect(records.filter(({ values }) => values.settled).map(({ values }) => values.reason)).toEqual([1, 2]);
  fakeKeyboard.hide();
  stop();
  // The keyboard hid just before the stop, so measurements still waiting must have been cancelled,
  // as must the bubble's sampling.
  expect(vi.getTimerCount()).toBe(0);
});
