/*
 * Runs `floatPlayer` on a mock player with held timers, once with a window that never opens and
 * once with one that opens after the first attempt.
 */
import { expect, test, vi } from "vitest";
import type { VideoPlayer } from "@/platform/videoPlayer";
import { createHeldTimers } from "@/testing/heldTimers";
import { floatPlayer } from "./pipAttempts";

function setUp() {
  const { timers, wait } = createHeldTimers();
  const player = {
    // Fixed, so the failed action can be checked for the time it hands back.
    time: () => 9,
    play: vi.fn(),
    pause: vi.fn(),
    startPictureInPicture: vi.fn(),
    onPictureInPicture: vi.fn<VideoPlayer["onPictureInPicture"]>(() => () => {}),
  };
  const dispatch = vi.fn();
  floatPlayer(player as unknown as VideoPlayer, dispatch, timers);
  return { ...player, dispatch, wait };
}

test("a window that won't open is tried 18 times, and then the video is given back paused", async () => {
  const { wait, startPictureInPicture, pause, dispatch } = setUp();
  await wait(10_000);
  // Attempts run at 120 ms and then every 250: the 18th at 4370, while a 19th at 4620 would miss
  // the limit of 4500.
  expect(startPictureInPicture).toHaveBeenCalledTimes(18);
  expect(pause).toHaveBeenCalledOnce();
  expect(dispatch.mock.calls).toEqual([[{ type: "failed", time: 9 }]]);
});

test("once it has opened, nothing is tried or given up", async () => {
  const { wait, onPictureInPicture, play, dispatch } = setUp();
  await wait(120);
  // Calls the handler that `floatPlayer` registered, as the player would.
  onPictureInPicture.mock.lastCall?.[0].started();
  await wait(10_000);
  expect(play).toHaveBeenCalledOnce();
  expect(dispatch.mock.calls).toEqual([[{ type: "started" }]]);
});
