import { expect, it, onTestFinished, vi } from "vitest";
import { createFakeOwnership } from "@/platform/fakes/owner";
import { waitForOwnership } from "./tabOwnership";

it.each([false, true])("doesn't take a slow browser for another tab (asked for: %s)", async (wanted) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { ownership, state, grant } = createFakeOwnership();
  const show = vi.fn();
  state.queued = false;

  const owned = waitForOwnership(ownership, wanted, show);
  await vi.runAllTimersAsync();
  grant();
  expect(await owned).toBe(true);
  expect(show).not.toHaveBeenCalled();
});
