/*
 * Plays one or two fingers on a row and compares, in order, what `observeTouches`, `attachPinch`
 * and `attachFreePan` report from the box around it.
 */
import { expect, onTestFinished, test } from "vitest";
import { fingersOn } from "@/testing/fingers";
import { attachFreePan } from "./freePan";
import { attachPinch, observeTouches } from "./touches";

function scene() {
  const box = document.body.appendChild(document.createElement("div"));
  const row = box.appendChild(document.createElement("div"));
  onTestFinished(() => box.remove());
  return { box, row, fingers: fingersOn(row), log: [] as string[] };
}

test("a raw touch is followed to its end, also when its row leaves the list", () => {
  const { box, row, fingers, log } = scene();
  observeTouches(box, {
    onMove: () => log.push("move"),
    onEnd: ({ touches, changed }) => log.push(`end at ${changed[0]?.y}, ${touches.length} left`),
  });
  fingers.put(1, 10, 10).move(1, 10, 50);
  // A browser goes on sending a touch to the element it began on, and from here that element is
  // outside the box.
  row.remove();
  fingers.move(1, 10, 90).lift(1);
  expect(log).toEqual(["move", "move", "end at 90, 0 left"]);
});

test("a pinch and a pan go together, and a finger that comes or goes makes no jump", () => {
  const { box, fingers, log } = scene();
  attachPinch(box, { onEnd: ({ scale }) => log.push(`pinched ${scale}`) });
  attachFreePan(box, { startDistance: 4, onEnd: ({ dx, dy }) => log.push(`panned ${dx} ${dy}`) });
  // The fingers' distance grows from 100 to 200, so the scale is 2. Their middle moves from 150 to
  // 200, and the finger that stays adds 10 and 30, which makes 60 and 30 in all.
  fingers.put(1, 100, 100).put(2, 200, 100).move(2, 300, 100).lift(1).move(2, 310, 130).lift(2);
  expect(log).toEqual(["pinched 2", "panned 60 30"]);
});

test("fingers that are taken away commit nothing", () => {
  const { box, fingers, log } = scene();
  const ends = (name: string) => ({
    onEnd: () => log.push(`${name} ended`),
    onCancel: () => log.push(`${name} cancelled`),
  });
  attachPinch(box, ends("pinch"));
  attachFreePan(box, { startDistance: 0, ...ends("pan") });
  fingers.put(1, 100, 100).put(2, 200, 100).move(2, 300, 100).cancel(1).cancel(2);
  expect(log).toEqual(["pan cancelled", "pinch cancelled"]);
});
