/*
 * Checks that a waiting task runs once, after the last interaction has ended, and that a cancelled
 * one doesn't run.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { beginInteraction, runAfterInteractions } from "./idle";

test("a task waits for every interaction, also one that began after it", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const [task, cancelled] = [vi.fn(), vi.fn()];
  const endFirst = beginInteraction();
  runAfterInteractions(task);
  const cancel = runAfterInteractions(cancelled);
  const endSecond = beginInteraction();
  endFirst();
  // Ending the same interaction twice must count once, or the second one would no longer hold the
  // tasks back.
  endFirst();
  vi.runAllTimers();
  expect(task).not.toHaveBeenCalled();
  // Both tasks have been parked in the waiting set by now, so the cancelling must work there too.
  cancel();
  endSecond();
  vi.runAllTimers();
  expect(task).toHaveBeenCalledOnce();
  expect(cancelled).not.toHaveBeenCalled();
});
