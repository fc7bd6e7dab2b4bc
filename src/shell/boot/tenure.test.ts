/*
 * Lets the fake time run out while the lock's queue holds no request, and grants the lock
 * afterwards: the wait must still end in true, without a notice, whether or not the page asked for
 * it.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { createOwnershipStandIn } from "@/platform/standIns/owner";
import { waitForOwnership } from "./tenure";

it.each([false, true])("doesn't take a slow browser for another tab (asked for: %s)", async (wanted) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { ownership, state, grant } = createOwnershipStandIn();
  const show = vi.fn();
  state.queued = false;

  const owned = waitForOwnership(ownership, wanted, show);
  await vi.runAllTimersAsync();
  grant();
  expect(await owned).toBe(true);
  expect(show).not.toHaveBeenCalled();
});
