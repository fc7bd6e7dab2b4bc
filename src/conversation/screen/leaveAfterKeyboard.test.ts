/*
 * Runs leaveAfterKeyboard against a fake keyboard and fake timers: the action runs at once where
 * no keyboard shows, and otherwise exactly once, whether the hide event or the time limit ends the
 * wait.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { fakeKeyboard, keyboard } from "@/platform/fakes/keyboard";
import { leaveAfterKeyboard } from "./leaveAfterKeyboard";

vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([{ height: 0 }, { tracked: false }])("runs at once where no keyboard shows: %o", (scene) => {
  fakeKeyboard.reset(scene);
  const action = vi.fn();
  leaveAfterKeyboard(action);
  expect(action).toHaveBeenCalledOnce();
});

test.each([
  ["when the keyboard has gone", fakeKeyboard.end],
  ["after 450 ms when it never says so", () => vi.advanceTimersByTime(1)],
])("runs once, %s", (_, finish) => {
  fakeKeyboard.reset({ height: 300 });
  vi.spyOn(keyboard, "dismiss").mockImplementation(() => fakeKeyboard.start(0));
  const action = vi.fn();
  leaveAfterKeyboard(action);
  // One millisecond short of KEYBOARD_LEAVE_MS, so that the second case's step of 1 reaches 450.
  // The height is 0 by now, yet the action still waits.
  vi.advanceTimersByTime(449);
  expect([keyboard.height(), action.mock.calls.length]).toEqual([0, 0]);

  finish();
  expect(action).toHaveBeenCalledOnce();
  fakeKeyboard.end();
  vi.runAllTimers();
  expect(action).toHaveBeenCalledOnce();
});
