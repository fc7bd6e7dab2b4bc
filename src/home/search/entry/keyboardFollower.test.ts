/*
 * Drives the follower with keyboard events and a held clock, without a page, and checks height and
 * progress during and after each movement.
 */
import { expect, test } from "vitest";
import { createKeyboardState } from "@/platform/keyboard/keyboardState";
import { createHeldClock } from "@/testing/database";
import { createKeyboardFollower } from "./keyboardFollower";

function follow() {
  const clock = createHeldClock();
  const follower = createKeyboardFollower(clock.now);
  const keyboard = createKeyboardState();
  keyboard.events.subscribe(follower.onKeyboardEvent);
  const pose = () => [follower.height.get(), follower.progress.get()];
  /** Answers the pose at the frame `midway`. */
  function move(to: number, midway = to) {
    keyboard.start(to);
    keyboard.frame(midway);
    const during = pose();
    keyboard.end();
    return during;
  }
  return { follower, clock, pose, move };
}

test("the bar follows its own keyboard only", () => {
  const { follower, pose, move } = follow();
  expect(move(300)).toEqual([0, 0]);
  move(0);
  follower.engage();
  // Half of 300 is 0.5. Growing from 300 to 350 measures against the smaller height, so 320 is
  // capped at 1; hiding measures against 350. The end at 0 also disengages, and the next keyboard
  // is ignored.
  expect([move(300, 150), move(350, 320), move(0, 175), pose()]).toEqual([
    [150, 0.5],
    [320, 1],
    [175, 0.5],
    [0, 0],
  ]);
  expect(move(300)).toEqual([0, 0]);
});

test.each([
  ["a strip of suggestions moves nothing", 0, 399, 300, 300],
  ["a change of 100 px is followed", 0, 400, 200, 400],
  ["an early hide moves nothing until it has ended", 699, 0, 300, 0],
  ["a later hide is followed", 700, 0, 200, 0],
])("under the wide search %s", (_, afterMs, to, during, after) => {
  // The first move settles the lock at 300. A change of 99 is held and one of 100 is not; a hide
  // is held before 700 ms, yet its end still sets the height to 0.
  const { follower, clock, move } = follow();
  follower.openWide();
  move(300);
  clock.advance(afterMs);
  expect([move(to, 200)[0], follower.height.get()]).toEqual([during, after]);
});
