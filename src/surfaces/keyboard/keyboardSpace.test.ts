/*
 * Plays keyboard events, app returns and hold calls against `followKeyboardSpace` and checks the
 * height it covers over time. The platform is faked and the hold's clock runs on fake timers, so
 * `wait` moves animations, watchdog and timeouts together. Most cases start from `follow`, which
 * sets the keyboard, creates the hold and records each published height.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { fakeAppState } from "@/platform/fakes/appState";
import { fakeKeyboard as keyboard } from "@/platform/fakes/keyboard";
import { systemTimers } from "@/platform/timers";
import {
  closeKeyboardHold,
  createKeyboardHold,
  HOLD_IDLE,
  HOLD_OPEN,
  HOLD_RELEASING,
  openKeyboardHold,
  releaseKeyboardHold,
} from "./keyboardHold";
import { followKeyboardSpace } from "./keyboardSpace";

vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));
vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));
vi.mock("@/platform/window", () => import("@/platform/fakes/window"));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * `Date.now` and the timers are both faked, so they advance in step. A frame comes every 5 ms.
 */
const clock = {
  ...systemTimers,
  now: () => Date.now(),
  nextFrame: (task: () => void) => systemTimers.after(5, task),
};
const wait = (ms: number) => vi.advanceTimersByTime(ms);

/**
 * The keyboard is reset first, because the hold and the follower both read its height when they
 * are created. `seen` leaves out the starting height and lists only what is published afterwards.
 */
function follow(height: number, smooth = false) {
  keyboard.reset({ height });
  const hold = createKeyboardHold(clock);
  const { covered, stop } = followKeyboardSpace({ hold, smooth });
  onTestFinished(stop);
  const seen: number[] = [];
  covered.subscribe(() => seen.push(covered.getSnapshot()));
  return { hold, seen, stop, covered: covered.getSnapshot };
}

function resume() {
  fakeAppState.set("background");
  fakeAppState.set("active");
}

describe.each([false, true])("with smooth %s", (smooth) => {
  // The hold opens before the keyboard hides; that way the hide counts as a movement under the
  // hold, which a later close needs in order to wait.
  function panelOverKeyboard() {
    const space = follow(300, smooth);
    openKeyboardHold(space.hold);
    keyboard.hide();
    return space;
  }

  test("the space covers a keyboard that is up already, and follows its frames", () => {
    const { covered, hold } = follow(300, smooth);
    expect(covered()).toBe(300);
    keyboard.start(0);
    keyboard.frame(120);
    expect(covered()).toBe(120);
    keyboard.end();
    expect([covered(), hold.steady.get()]).toEqual([0, 0]);
  });

  // The single entry in `seen` is the point: the frame at 100 must not show, since the held 300
  // covers it until the movement ends at 320.
  test("the space never drops while a panel takes the keyboard's place and gives it back", () => {
    const { hold, seen } = panelOverKeyboard();
    wait(1000);
    resume();
    wait(1000);
    expect(hold.phase.get()).toBe(HOLD_OPEN);
    keyboard.start(320);
    closeKeyboardHold(hold);
    keyboard.frame(100);
    expect(hold.phase.get()).toBe(HOLD_RELEASING);
    keyboard.end();
    wait(2000);
    expect([seen, hold.phase.get(), hold.steady.get()]).toEqual([[320], HOLD_IDLE, 320]);
  });

  // After 1000 ms the watchdog has already run and left the open hold alone, so the 900 ms timeout
  // decides. From there 300 shrinks to 0, passing between 200 and 100 halfway. The hold is idle
  // during that slide, hence the `false`.
  test("if the keyboard doesn't come back, its space stays 900 ms and slides away in 250", () => {
    const { hold, covered } = panelOverKeyboard();
    wait(1000);
    closeKeyboardHold(hold);
    wait(900);
    expect(covered()).toBe(300);
    wait(125);
    expect(covered()).toBeGreaterThan(100);
    expect(covered()).toBeLessThan(200);
    expect(releaseKeyboardHold(hold)).toBe(false);
    wait(125);
    expect(covered()).toBe(0);
  });

  // Here the watchdog, 400 ms after the hide, comes before the 900 ms timeout and drops the space
  // in one step. An announced show cancels it, so the second hold still keeps 300.
  test("a hold closed just after the keyboard hid ends with the watchdog, unless a show is announced", () => {
    const first = panelOverKeyboard();
    closeKeyboardHold(first.hold);
    wait(400);
    expect(first.seen).toEqual([0]);

    const second = panelOverKeyboard();
    closeKeyboardHold(second.hold);
    keyboard.emit({ type: "willShow", height: 300, durationMs: 250 });
    wait(400);
    expect(second.covered()).toBe(300);
  });

  // The reset takes the keyboard away without the follower noticing, so 300 stays until the first
  // check after the return. The further 250 ms are for the smooth slide.
  test("a keyboard that left while the page was away is noticed 120 ms after its return", () => {
    const { covered, hold } = follow(0, smooth);
    keyboard.show(300);
    keyboard.reset({ height: 0 });
    resume();
    wait(119);
    expect(hold.steady.get()).toBe(300);
    wait(1 + 250);
    expect([covered(), hold.steady.get()]).toEqual([0, 0]);
  });
});

// The first case has movement but no kept height, the second a kept height but no movement.
// Waiting needs both.
test.each([
  ["there was no keyboard", 0, () => keyboard.show(300)],
  ["the keyboard never moved", 300, () => {}],
])("closing ends the hold at once when %s", (_, height, meanwhile) => {
  const { hold } = follow(height);
  openKeyboardHold(hold);
  meanwhile();
  closeKeyboardHold(hold);
  expect(hold.phase.get()).toBe(HOLD_IDLE);
});

// The watchdog and the earlier close's timeout both still fire, but each looks at the phase again
// and finds it open.
test("a hold that is opened again outlasts the check of its earlier close", () => {
  const { hold, seen } = follow(300);
  openKeyboardHold(hold);
  keyboard.hide();
  closeKeyboardHold(hold);
  openKeyboardHold(hold);
  wait(2000);
  expect([hold.phase.get(), seen]).toEqual([HOLD_OPEN, []]);
});

// The target is 280 by then, so an end at 0 counts as belonging to the older movement, and the
// did-hide starts no watchdog.
test("the end and the did-hide of a movement that a show overtook change nothing", () => {
  const { hold, covered } = follow(300);
  keyboard.start(0);
  keyboard.start(280);
  keyboard.frame(200);
  keyboard.emit({ type: "end", height: 0 });
  keyboard.emit({ type: "didHide", height: 0 });
  expect([covered(), hold.steady.get(), vi.getTimerCount()]).toEqual([200, 300, 0]);
});

// No frame is sent, so the whole way to 300 comes from the follower's own curve.
test("a smooth space eases towards the target before any frame comes", () => {
  const { covered } = follow(0, true);
  keyboard.start(300);
  wait(50);
  expect(covered()).toBeGreaterThan(0);
  expect(covered()).toBeLessThan(300);
  wait(200);
  expect(covered()).toBe(300);
});

// At the stop, the watchdog of the hide and both checks of the return are still pending.
test("stopping leaves no check behind", () => {
  const { stop } = follow(300);
  keyboard.hide();
  resume();
  stop();
  expect(vi.getTimerCount()).toBe(0);
});
