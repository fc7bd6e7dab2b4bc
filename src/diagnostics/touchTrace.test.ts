/*
 * Tests the gesture recorder and the switch of the touch trace with hand-made touches. The lines
 * live in one shared store, so the first test switches the trace off again and leaves it empty for
 * the second.
 */
import { expect, test, vi } from "vitest";
import { diagnosticsBlocked } from "./access";
import { createGestureRecorder, toggleTouchTrace, touchTrace } from "./touchTrace";

vi.mock("./access", () => ({ diagnosticsBlocked: vi.fn() }));

test("each gesture gives one line, of which the last twelve stay until the trace is switched", () => {
  const printed = vi.spyOn(console, "log").mockImplementation(() => {});
  let now = 0;
  // The clock moves 42 ms at each reading. A gesture reads it once at its start and once at its
  // end, so each one lasts 42 ms.
  const recorder = createGestureRecorder(() => (now += 42));
  const [a, b, moved] = [
    { x: 200.5, y: 455 },
    { x: 10, y: 10 },
    { x: 180, y: 500 },
  ];
  const tap = () => {
    recorder.onStart({ touches: [a], changed: [a] });
    recorder.onEnd({ touches: [], changed: [a] });
  };

  expect(toggleTouchTrace()).toBe(true);
  tap();
  recorder.onStart({ touches: [a], changed: [a] });
  recorder.onStart({ touches: [a, b], changed: [b] });
  recorder.onMove({ touches: [moved, b], changed: [moved] });
  // One finger is still down, so this ends nothing. The cancel then names no touch, and the line
  // falls back on the last move: 180 - 200.5 rounds to -20.
  recorder.onEnd({ touches: [moved], changed: [b] });
  recorder.onCancel({ touches: [], changed: [] });
  expect(touchTrace.getSnapshot().lines).toEqual([
    "#1 END 42ms from(201,455) dx=0 dy=0 moves=0 fingers=1",
    "#2 CANCEL 42ms from(201,455) dx=-20 dy=45 moves=1 fingers=2",
  ]);

  for (let n = 3; n <= 13; n++) tap();
  expect(touchTrace.getSnapshot().lines[0]).toMatch(/^#2 /);
  expect(printed).toHaveBeenCalledTimes(13);
  expect([toggleTouchTrace(), touchTrace.getSnapshot().lines]).toEqual([false, []]);
  printed.mockRestore();
});

test("where diagnostics are blocked the trace stays off", () => {
  vi.mocked(diagnosticsBlocked).mockReturnValue(true);
  expect([toggleTouchTrace(), touchTrace.getSnapshot().enabled]).toEqual([false, false]);
});
