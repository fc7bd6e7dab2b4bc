/*
 * Tests the performance and transition probes through the lines that reach the shared recorder.
 * Frames are handed out by a fake idle module and timeouts by fake timers, so the durations are
 * exact. The recorder belongs to the module and outlives a test, so it is emptied before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { formatDiagnosticRecord } from "@/domain";
import { fakeIdle } from "@/platform/fakes/idle";
import { diagnosticsRecorder } from "./diagnostics";
import {
  countRender,
  markConversationOpenRequested,
  recordHomeFirstContent,
  recordTimelineFirstLoad,
} from "./performanceProbes";
import { beginTransition, endTransition, isTransitionOpen, stepTransition } from "./transitionProbes";

vi.mock("@/platform/idle", () => import("@/platform/fakes/idle"));

const lines = () =>
  diagnosticsRecorder.records().map((r) => formatDiagnosticRecord(r).replace("orvelline perf ", ""));

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "info").mockImplementation(() => {});
  diagnosticsRecorder.clear();
});
afterEach(() => vi.useRealTimers());

// The counts are those since the beginning: cell was counted twice but shows 1, and idle doesn't
// appear.
test("a transition counts its frames, the late ones and the renders meanwhile", () => {
  countRender("idle");
  countRender("cell");
  beginTransition("open");
  // The gaps add up to 116.5 ms. A gap of 50 isn't late yet and one of 50.5 is, and the worst is
  // printed rounded, as 51.
  for (const gap of [16, 50, 50.5]) fakeIdle.frameAfter(gap);
  countRender("cell");
  countRender("list");
  // A step or an end that names another transition must leave the open one alone.
  stepTransition("foreign", "other");
  endTransition("other");
  stepTransition("loaded");
  beginTransition("next");
  endTransition("next");
  expect(lines()).toEqual([
    "tx_open_loaded_ms ms=116.5",
    "tx_open_total_ms ms=116.5 frames=3 jank=1 worst=51 r_cell=1 r_list=1",
    "tx_next_total_ms ms=0 frames=0 jank=0 worst=0",
  ]);
});

test("a transition closes itself 6,000 ms after its own beginning", () => {
  beginTransition("first");
  vi.advanceTimersByTime(3000);
  beginTransition("second");
  // The second began at 3,000, so it is still open at 8,999, long after the first one's limit of
  // 6,000.
  vi.advanceTimersByTime(5999);
  expect(isTransitionOpen()).toBe(true);
  vi.advanceTimersByTime(1);
  expect(isTransitionOpen()).toBe(false);
  endTransition();
  expect(lines()).toHaveLength(2);
});

test("the home is recorded once, an opening by its own conversation's first load", () => {
  recordHomeFirstContent(1);
  recordHomeFirstContent(2);
  markConversationOpenRequested("a");
  // The load of b leaves the mark for a standing. The first load of a uses it up, so the second
  // records no opening.
  for (const id of ["b", "a", "a"]) recordTimelineFirstLoad(id, 0);
  expect(lines().map((line) => line.split(" ")[0])).toEqual([
    "home_first_content_ms",
    "timeline_first_render_ms",
    "timeline_first_render_ms",
    "conversation_open_ms",
    "timeline_first_render_ms",
  ]);
});
