/*
 * Runs the motion components and hooks in a real browser and checks what they ask the Web
 * Animations API to play. Most tests render, change props or state, and then compare the recorded
 * `animate` calls in order.
 */
import { StrictMode } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { render, renderHook } from "vitest-browser-react";
import { EnterView } from "./EnterView";
import { GlideRow } from "./GlideRow";
import { animateBarPart, animateGrowth, layoutMotionRef } from "./layoutMotion";
import { useListGlide } from "./useListGlide";
import { useSendEntry } from "./useSendEntry";

// Without this, the spy on `Element.prototype` and the fixed clock would leak into the tests that
// follow.
afterEach(() => void vi.restoreAllMocks());

/** What was asked to play, by the text of its element. */
function watchAnimations() {
  // The spy still calls the real `animate`, so animations run and finish. `mock.contexts` holds
  // the element of each call.
  const { mock } = vi.spyOn(Element.prototype, "animate");
  return () => mock.calls.map((call, index) => [(mock.contexts[index] as Element).textContent, ...call]);
}

test("an entrance waits for its turn, replays on a new key, and needs motion to be allowed", async () => {
  const played = watchAnimations();
  const screen = await render(<EnterView reduceMotion />);
  expect(played()).toEqual([]);
  await screen.rerender(<EnterView reduceMotion={false} index={3} delayMs={100} variant="fade" />);
  await screen.rerender(
    <EnterView reduceMotion={false} index={3} delayMs={100} variant="fade" replayKey={1} />,
  );
  // The delay is the 100 passed in plus three stagger steps of 35.
  const entrance = ["", { opacity: [0, 1] }, { delay: 205, duration: 220 }];
  expect(played()).toMatchObject([entrance, entrance]);
});

test.each([
  [1499, true, true],
  [1500, true, false],
  [-1, true, false],
  [0, false, false],
])("a message %d ms old (may play: %s) arrives with motion: %s", async (age, mayPlay, plays) => {
  // The clock stands at 10,000, so an age of -1 is a message stamped 10,001, in the future.
  vi.spyOn(Date, "now").mockReturnValue(10_000);
  const { result } = await renderHook(() => useSendEntry(10_000 - age, mayPlay, true, null));
  expect(result.current !== null).toBe(plays);
});

test("a glide survives repeated draws, and keeps its identity until the next change", async () => {
  const { result, rerender } = await renderHook((ids = "abc") => useListGlide([...(ids as string)]), {
    wrapper: StrictMode,
  });
  result.current.reportHeight("c", 50);
  await rerender("cab");
  const glide = result.current;
  // The reported 50 for "c" pushes "a" and "b" down by 50, while "c" still rises 168, past two
  // rows of the assumed 84.
  expect(Object.fromEntries(glide.shifts)).toEqual({ c: 168, a: -50, b: -50 });
  await rerender("cab");
  expect(result.current).toBe(glide);
});

test("a row rises in when it enters, and doesn't glide twice for an equal shift", async () => {
  const played = watchAnimations();
  const row = (shift: number, entering = false) => (
    <GlideRow id="a" shift={shift} entering={entering} onHeight={() => {}}>
      a
    </GlideRow>
  );
  const screen = await render(row(0, true));
  // The second -84 leaves the effect's dependencies unchanged, and 0 without `entering` returns
  // early, so three draws add one animation.
  for (const shift of [-84, -84, 0]) await screen.rerender(row(shift));
  expect(played().map(([, keyframes]) => keyframes)).toEqual([
    { transform: ["translateY(14px)", "none"], opacity: [0, 1] },
    { transform: ["translateY(-84px)", "none"] },
  ]);
});

test.each([
  ["growth", animateGrowth, []],
  ["a bar part", animateBarPart, [["a", { opacity: [1, 0] }, { duration: 200 }]]],
])("%s eases moved views and fades new ones in", async (_, animate, leaving) => {
  const played = watchAnimations();
  const list = (ids: string) => (
    <div ref={layoutMotionRef}>
      {[...ids].map((id) => (
        <div key={id} style={{ height: 40 }}>
          {id}
        </div>
      ))}
    </div>
  );
  const screen = await render(list("ab"));
  // Must come before the new draw, since it reads the old places at once: "b" at 40 then moves to
  // 0 and starts from 40px.
  animate(false);
  await screen.rerender(list("bc"));
  // Polled, because the animations start only after the next frame, from a size observer.
  await expect
    .poll(played)
    .toMatchObject([
      ["b", { translate: ["0px 40px", "0 0"] }, {}],
      ["c", { opacity: [0, 1] }, {}],
      ...leaving,
    ]);
  // A fading "a" is put back at the container's end, so the text reads "bca" until its animation
  // ends and removes it.
  await expect.poll(() => screen.container.textContent).toBe("bc");
});
