/*
 * Checks the tools' state first through the bare reducer, then through the whole controller on a
 * clock that the test moves by hand. `seen` pairs the mounted layer with the progress, because a
 * close must end both.
 */
import { expect, it } from "vitest";
import { createHeldClock } from "@/testing/database";
import { createHeldTimers } from "@/testing/heldTimers";
import { CLOSED_TOOLS, createMorphTools, reduceMorphTools } from "./morphTools";

/** On a page that draws no frames. */
function setUp(reduced: boolean) {
  const clock = createHeldClock();
  const { timers, wait } = createHeldTimers(clock);
  // `nextFrame` never calls back, so a close can't count on a frame to finish it.
  const tools = createMorphTools({ ...timers, now: clock.now, nextFrame: () => () => {} }, () => reduced);
  return { tools, wait, seen: () => [tools.state.getSnapshot().mounted, tools.progress.get()] };
}

it("takes the layer away only when the current close has settled", () => {
  expect(reduceMorphTools(CLOSED_TOOLS, { type: "close" })).toBe(CLOSED_TOOLS);
  const open = reduceMorphTools(CLOSED_TOOLS, { type: "toggle" });
  // The generation fits, but the target is open, and only a close can be settled.
  expect(reduceMorphTools(open, { type: "settled", generation: 1 })).toBe(open);
  const closing = reduceMorphTools(open, { type: "toggle" });
  expect(closing).toEqual({ target: "closed", mounted: true, generation: 2 });
  expect(reduceMorphTools(closing, { type: "settled", generation: 1 })).toBe(closing);
  expect(reduceMorphTools(closing, { type: "settled", generation: 2 }).mounted).toBe(false);
});

it("ends a close within 700 ms without a single frame, unless the tools were opened again", async () => {
  const { tools, wait, seen } = setUp(false);
  tools.toggle();
  await wait(2000);
  tools.close();
  // Opening again must cancel the timer of the close. Left running, it would set the progress to 0
  // after 700 ms, although the newer generation would keep the layer mounted.
  tools.toggle();
  await wait(2000);
  expect(seen()).toEqual([true, 1]);
  tools.close();
  expect(seen()).toEqual([true, 1]);
  await wait(700);
  expect(seen()).toEqual([false, 0]);
});

// No wait is needed, as `change` settles in the same call.
it("opens and closes in one step when motion is reduced", () => {
  const { tools, seen } = setUp(true);
  tools.toggle();
  expect(seen()).toEqual([true, 1]);
  tools.close();
  expect(seen()).toEqual([false, 0]);
});
