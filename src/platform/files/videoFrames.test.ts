/*
 * Checks that the wait for a video's metadata doesn't run out while the app is in the background,
 * with a bare event target as the player.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { fakeAppState } from "../fakes/appState";
import { whenReady } from "./videoFrames";

vi.mock("../appState", () => import("../fakes/appState"));

test("a player that loads nothing behind another tab still gets its time once it is in front", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const player = Object.assign(new EventTarget(), { error: null, readyState: 0, HAVE_METADATA: 1 });
  fakeAppState.set("background");
  const ready = whenReady(player as unknown as HTMLVideoElement);
  // Far beyond the 8 seconds that `whenReady` allows in front: a deadline that also ran in the
  // background would have settled it as false by now.
  await vi.advanceTimersByTimeAsync(60_000);
  fakeAppState.set("active");
  player.dispatchEvent(new Event("loadedmetadata"));
  expect(await ready).toBe(true);
});
