/*
 * Dispatches made-up pointer, touch and mouse events on the body while `followWhoLeads` listens on
 * the window, then reads the answers that the module exports. The first table asks who leads while
 * a text field has the focus, the second whether a mouse that the browser reports is believed.
 * What was learnt sits in a module variable and on the root element, so the cases share it.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { fingerWrites, followWhoLeads, isWriting, keysLead, typesAtOnce } from "./whoLeads";

type Press = PointerEventInit & { touch?: boolean; presses?: number };

const finger: Press = { pointerType: "touch", width: 20, height: 20, pressure: 1, touch: true };
/**
 * Outside Android this pointer counts as made up, and only the `touchstart` after it puts the
 * finger back in the lead.
 */
const fingerWithoutSize: Press = { ...finger, width: 0, height: 0 };
const mouse: Press = { pointerType: "mouse", pressure: 0.5 };
/**
 * Width and height are 1 by default, so the size doesn't betray it. On Android the missing
 * pressure does, elsewhere the `mousedown` with a count of 0.
 */
const madeUpMouse: Press = { pointerType: "mouse", pressure: 0, presses: 0 };
const madeUpTouch: Press = { pointerType: "touch", width: 0.3, height: 0.3, pressure: 0, touch: true };

const ANDROID = "Mozilla/5.0 (Linux; Android 14; Phone)";
const IPHONE = "Mozilla/5.0 (iPhone)";
const DESK = "Mozilla/5.0 (X11; Linux x86_64)";

/**
 * The order matters, as each event may overrule the one before. The click has a count of 1 even
 * when `presses` is 0, so `mousedown` has to decide.
 */
function press({ touch, presses = 1, ...pointer }: Press): void {
  const send = (event: Event) => document.body.dispatchEvent(event);
  send(new PointerEvent("pointerdown", { bubbles: true, ...pointer }));
  if (touch) send(new TouchEvent("touchstart", { bubbles: true }));
  send(new PointerEvent("pointerup", { bubbles: true, pointerType: pointer.pointerType }));
  send(new MouseEvent("mousedown", { bubbles: true, detail: presses }));
  send(new MouseEvent("click", { bubbles: true, detail: 1 }));
}

test.each<[string, string, Press, "finger" | "mouse" | "screen reader"]>([
  ["a finger on Android", ANDROID, finger, "finger"],
  ["one that is reported without a size", ANDROID, fingerWithoutSize, "finger"],
  ["the same where a tablet passes for a desk", DESK, fingerWithoutSize, "finger"],
  ["a screen reader on Android", ANDROID, madeUpMouse, "screen reader"],
  ["a finger on an iPhone", IPHONE, { ...finger, pressure: 0 }, "finger"],
  ["a screen reader on an iPhone", IPHONE, madeUpTouch, "screen reader"],
  ["a mouse", DESK, mouse, "mouse"],
  ["a mouse without pressure, as in Safari", DESK, { ...mouse, pressure: 0 }, "mouse"],
  ["a screen reader at a desk", DESK, madeUpMouse, "screen reader"],
  ["one whose pointer has no size", DESK, { ...mouse, width: 0, height: 0 }, "screen reader"],
])("%s is known while somebody writes, whoever pressed before", (_, userAgent, pressed, leader) => {
  // `isWriting` and `fingerWrites` are false without a focused text field, whoever leads.
  const field = document.body.appendChild(document.createElement("input"));
  field.focus();
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(userAgent);
  vi.spyOn(CSS, "supports").mockReturnValue(userAgent === IPHONE);
  const stop = followWhoLeads();
  onTestFinished(() => {
    stop();
    field.remove();
    vi.restoreAllMocks();
  });
  // A finger and then a screen reader go first, so that an answer left over from the press before
  // can't pass for the right one.
  for (const before of [finger, userAgent === IPHONE ? madeUpTouch : madeUpMouse]) {
    press(before);
    press(pressed);
    expect({ keys: keysLead(), finger: fingerWrites(), writing: isWriting() }).toEqual({
      keys: leader === "screen reader",
      finger: leader === "finger",
      writing: leader !== "screen reader",
    });
  }
});

test.each<[string, Press, boolean, boolean]>([
  ["a mouse", mouse, false, true],
  ["a finger on a laptop's touch screen", finger, true, true],
  ["a finger on a touch screen that the browser denies", finger, false, false],
])("after %s, the mouse that the browser reports is believed or not", (_, pressed, touchScreen, believed) => {
  // Queries without "coarse" match in each row, so only the answer about the touch screen varies.
  vi.spyOn(window, "matchMedia").mockImplementation(
    (query) => ({ matches: touchScreen || !query.includes("coarse") }) as MediaQueryList,
  );
  const stop = followWhoLeads();
  onTestFinished(() => {
    stop();
    vi.restoreAllMocks();
  });
  press(pressed);
  expect(typesAtOnce()).toBe(believed);
});
