import { expect, test, vi } from "vitest";
import { fakeAppState } from "@/platform/fakes/appState";
import { createHeldTimers } from "@/testing/heldTimers";
import { startDeadline } from "./deadline";

vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));

test("a deadline isn't missed while the page is hidden, and begins anew on its return", async () => {
  const { timers, wait } = createHeldTimers();
  const onMissed = vi.fn();
  startDeadline(onMissed, timers);
  await wait(9000);
  fakeAppState.set("background");
  await wait(60_000);
  fakeAppState.set("active");
  await wait(9999);
  expect(onMissed).not.toHaveBeenCalled();
  await wait(1);
  expect(onMissed).toHaveBeenCalledOnce();
});
