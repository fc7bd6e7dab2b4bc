/*
 * Follows the second reload of `startAnew` on a fake clock. `reloadPage` is mocked, so the page
 * lives on after the first reload, as it does when Back ends one.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { reloadPage } from "@/platform/worker/owner";
import { finishBeforeNewStart, startAnew } from "./unsentText";

vi.mock("@/platform/worker/owner", () => ({ reloadPage: vi.fn() }));
vi.mock("@/platform/appUpdate", () => ({ activateWaitingUpdate: async () => false }));

test("a reload that Back has ended is repeated, but cuts off nothing that was chosen since", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const starting = startAnew();
  await vi.advanceTimersByTimeAsync(1500);
  await starting;
  expect(reloadPage).toHaveBeenCalledTimes(1);
  // This work starts at 1500 ms and ends at 6500. The second reload is due at 2000, so it still
  // waits at 5500 and has happened by 9500.
  finishBeforeNewStart(new Promise((resolve) => setTimeout(resolve, 5000)));
  await vi.advanceTimersByTimeAsync(4000);
  expect(reloadPage).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(4000);
  expect(reloadPage).toHaveBeenCalledTimes(2);
});
