/*
 * Drives the tracker with a pretended browser and fake timers, and compares its events as one line
 * of text. `phone` keeps the focus and the lost height in variables; `focus` and `resize` change
 * them and call the tracker's listeners, and `rest` lets the timers run out and empties the log.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { systemTimers } from "../timers";
import { createKeyboardTracker } from "./keyboardTracker";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function phone(hasTouchScreen = true) {
  let editing = false;
  let lost = 0;
  let on = { focus() {}, viewport() {} };
  const keyboard = createKeyboardTracker({
    ...systemTimers,
    hasTouchScreen: () => hasTouchScreen,
    isEditing: () => editing,
    viewport: () => ({ lost, slid: 0 }),
    orientation: () => "portrait",
    follow(listeners) {
      on = listeners;
      return () => {};
    },
    dismiss() {},
    now: () => Date.now(),
    nextFrame: (task) => systemTimers.after(16, task),
  });
  const log: string[] = [];
  // Subscribing makes the tracker call `follow`; until then `on` holds functions that do nothing.
  // Frames are left out, as their number depends on the timing.
  keyboard.subscribe(({ type, height }) => type !== "frame" && log.push(`${type} ${height}`));
  return {
    keyboard,
    focus(value: boolean) {
      editing = value;
      on.focus();
    },
    resize(value: number) {
      lost = value;
      on.viewport();
    },
    /** Lets every movement end, and answers the events since the last call. */
    rest() {
      vi.runAllTimers();
      return log.splice(0).join(", ");
    },
  };
}

test("the first keyboard starts with its resize, the next with the focus, and one that stays away is taken back", () => {
  const { keyboard, focus, resize, rest } = phone();
  focus(true);
  resize(60);
  expect(rest()).toBe("");
  resize(300);
  // The last frame comes at 96 of 250 ms, where the curve has reached about 230 of 300.
  vi.advanceTimersByTime(100);
  expect(keyboard.liveHeight.getSnapshot()).toSatisfy((height: number) => height > 0 && height < 300);
  expect(rest()).toBe("willShow 300, start 300, end 300, didShow 300");

  focus(false);
  resize(0);
  expect(rest()).toBe("willHide 0, start 0, end 0, didHide 0");

  focus(true);
  // No resize has come yet: this is the remembered height.
  expect(keyboard.height()).toBe(300);
  resize(300);
  expect(rest()).toBe("willShow 300, start 300, end 300, didShow 300");

  resize(0);
  rest();
  focus(true);
  expect(rest()).toBe("willShow 300, start 300, willHide 0, start 0, end 0, didHide 0");
  // The wait of 900 ms ran out and the height was forgotten, so this focus announces nothing.
  focus(true);
  expect(rest()).toBe("");
});

test("a movement that is overtaken tells no end", () => {
  const { focus, resize, rest } = phone();
  focus(true);
  resize(260);
  // No time passes between the two, so the first movement's end is cancelled before it is due.
  resize(300);
  expect(rest()).toBe("willShow 260, start 260, willChangeFrame 300, start 300, end 300, didShow 300");
});

test("without a touch screen it isn't known whether a keyboard shows", () => {
  expect(phone(false).keyboard.isVisible()).toBeNull();
});
