/*
 * Drives the controller without a surface, so the test itself calls `closeSettled`, as
 * `ContextReveal` would once the card rests.
 */
import { expect, test, vi } from "vitest";
import { createHeldTimers } from "@/testing/heldTimers";
import { createRevealController } from "./revealController";

test("a reveal that isn't enabled doesn't open, and an action that waits for its closing runs at once", () => {
  const { state, operations } = createRevealController(() => false, createHeldTimers().timers);
  const action = vi.fn();
  operations.requestOpen();
  // Nothing is presented, so there is no closing to wait for.
  operations.closeThen(action);
  expect(state.getSnapshot()).toEqual({ open: false, presented: false });
  expect(action).toHaveBeenCalledOnce();
});

test("opening again drops the action that waited for the closing", () => {
  const { operations } = createRevealController(() => true, createHeldTimers().timers);
  const action = vi.fn();
  operations.requestOpen();
  operations.closeThen(action);
  // This clears the waiting action, so the later closing finds none to run.
  operations.requestOpen();
  operations.requestClose();
  operations.closeSettled();
  expect(action).not.toHaveBeenCalled();
});
