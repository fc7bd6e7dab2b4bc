/*
 * Runs a deadline on held timers and a fake app state, to show that hidden time doesn't count.
 */
import { expect, test, vi } from "vitest";
import { createHeldTimers } from "@/testing/heldTimers";
import { startDeadline } from "./deadline";
import { fakeAppState } from "./fakes/appState";

vi.mock("./appState", () => import("./fakes/appState"));

test("a deadline isn't missed while the page is hidden, and begins anew on its return", async () => {
  const { timers, wait } = createHeldTimers();
  const onMissed = vi.fn();
  startDeadline(onMissed, 10_000, timers);
  await wait(9000);
  fakeAppState.set("background");
  await wait(60_000);
  fakeAppState.set("active");
  // The 9000 ms from before the hiding are forgotten: 9999 after the return is still one short of
  // a whole new limit.
  await wait(9999);
  expect(onMissed).not.toHaveBeenCalled();
  await wait(1);
  expect(onMissed).toHaveBeenCalledOnce();
});
