/*
 * Pins down the numbers behind the reveal: how far the card moves, and which pulls open it.
 */
import { expect, test, vi } from "vitest";
import { revealGeometry, watchPull } from "./revealRules";

test.each([
  [0, 300, 0.58, 0],
  [1000, 330, 0.3, 670],
  [1000, 990, 0.85, 120],
  [1000, 20, 0.15, 820],
])("a viewport of %i that reveals %i moves its card by %f", (height, revealed, fraction, bottom) => {
  // In the rows of height 1000, `bottom` is what remains below 1000 × fraction + 30: 0.3 leaves
  // 670. The fraction stays within 0.15 and 0.85.
  expect(revealGeometry(height, revealed, 0, 0)).toEqual({
    fraction: expect.closeTo(fraction),
    bottom: expect.closeTo(bottom),
  });
});

// With a top inset of 40, a pull may start at 172 but not 173, and 72 is too short.
test.each([
  { from: 172, dx: 0, dy: 73, opens: true },
  { from: 173, dx: 0, dy: 200, opens: false },
  { from: 50, dx: 0, dy: 72, opens: false },
  { from: 50, dx: -60, dy: 100, opens: false },
  { from: 50, dx: 0, dy: 100, secondFinger: true, opens: false },
  { from: 50, dx: 0, dy: 100, scrolls: true, opens: false },
])("a pull %o", ({ from, dx, dy, secondFinger, scrolls, opens }) => {
  const onPull = vi.fn();
  const observer = watchPull(40, onPull, () => scrolls === true);
  const start = { x: 100, y: from };
  observer.onStart?.({ touches: [start], changed: [start] });
  // The move only brings in the second finger; the distance shows at the end.
  observer.onMove?.({ touches: secondFinger ? [start, start] : [start], changed: [start] });
  observer.onEnd?.({ touches: [], changed: [{ x: 100 + dx, y: from + dy }] });
  expect(onPull).toHaveBeenCalledTimes(opens ? 1 : 0);
});
