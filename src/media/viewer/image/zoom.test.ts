/*
 * Checks where a zoom comes to rest after pinches, double taps, pans and drags, with a fixed box
 * and picture and with reduced motion on.
 */
import { expect, test, vi } from "vitest";
import { createZoom } from "./zoom";

function setUp() {
  const reports = { onZoomedChange: vi.fn(), onDismissProgress: vi.fn(), onDismiss: vi.fn() };
  const zoom = createZoom({
    ...reports,
    box: () => ({ width: 400, height: 800 }),
    picture: () => ({ width: 4, height: 3 }),
    reducesMotion: () => true,
  });
  const pinch = (factor: number) => {
    zoom.pinch(factor);
    zoom.endPinch();
  };
  return { ...reports, ...zoom.values, zoom, pinch };
}

// 1.02 falls back to 1, while 1.04 stays and counts as zoomed. A double tap still enlarges from
// 1.04, but from 1.06 it returns to 1.
test.for([
  [0.9, 1, 2.5],
  [1.02, 1, 2.5],
  [1.04, 1.04, 2.5],
  [1.06, 1.06, 1],
  [9, 5, 1],
] as const)("a pinch of %d rests at %d, and a double tap goes on to %d", ([factor, rests, tapped]) => {
  const { zoom, pinch, scale, onZoomedChange } = setUp();
  pinch(factor);
  expect([scale.get(), onZoomedChange.mock.lastCall]).toEqual([rests, [rests > 1]]);
  zoom.doubleTap();
  expect(scale.get()).toBe(tapped);
});

// The 4 × 3 picture fits the box at 400 × 300. At scale 3 it is 1200 × 900, which leaves (1200 -
// 400) / 2 = 400 sideways and 50 up or down. At 1.5 that shrinks to 100 and 0.
test("the picture's edges stop at its box, in a pan and in shrinking after one", () => {
  const { zoom, pinch, x, y } = setUp();
  pinch(3);
  zoom.startPan();
  zoom.pan(-999, 999);
  expect([x.get(), y.get()]).toEqual([-400, 50]);
  pinch(0.5);
  expect([x.get(), y.get()]).toEqual([-100, 0]);
});

// Distance or speed can dismiss: 50 is enough at 1000 a second, 100 isn't at rest. A dismissed
// picture stays where it was let go.
test.for([
  [100, 0, false],
  [130, 0, true],
  [-130, 0, true],
  [50, 1000, true],
] as const)("a drag of %d at %d a second", ([dy, velocity, dismisses]) => {
  const { zoom, dragY, onDismiss, onDismissProgress } = setUp();
  zoom.drag(dy);
  expect(onDismissProgress).toHaveBeenLastCalledWith(Math.abs(dy) / 300);
  zoom.endDrag(dy, velocity);
  expect([onDismiss.mock.calls.length > 0, dragY.get()]).toEqual([dismisses, dismisses ? dy : 0]);
});
