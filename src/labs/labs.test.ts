/*
 * Tests the labs' logic without drawing them: who may enter, what the native snapshot reports, the
 * timed runs, the stress report and the geometry. Platform modules are replaced by fakes that a
 * test fills before it calls the code. Timed runs get held timers, so a test moves time forward
 * itself with `wait` and checks the state at chosen moments.
 */
import { expect, test, vi } from "vitest";
import * as gate from "@/diagnostics/labGate";
import { fakeModules } from "@/platform/fakes/modules";
import { createHeldTimers } from "@/testing/heldTimers";
import { spatialCardGeometry, spatialOverviewTarget, spatialPageTarget } from "./spatial/spatialModel";
import { formatStress, summarizeStress } from "./stress/stressReport";
import { startStress } from "./stress/stressRun";
import { readNativeBaselineSnapshot } from "./surfaces/baselineSnapshot";
import { createSurfacesBench } from "./surfaces/surfacesBench";
import { focusLabGeometry } from "./thoughtFocus/focusLabModel";

// Vitest hoists this above the imports, so the labs load the fakes too, and what a test sets on
// `fakeModules` reaches them.
vi.mock("@/platform/modules", () => import("@/platform/fakes/modules"));

// Channel and runtime version must both fit: a version that opens the labs on development stays
// shut on production, and a neighbouring number isn't enough.
test.each([
  ["development", "1.0.0-native-baseline-20", true],
  ["preview", "0.0.12-native-baseline-02", true],
  ["development", "1.0.0-native-baseline-21", false],
  ["development", gate.EXPECTED_BASELINE_14_RUNTIME, false],
  ["development", gate.EXPECTED_BASELINE_13_RUNTIME, false],
  ["development", gate.EXPECTED_BASELINE_12_RUNTIME, false],
  ["development", gate.EXPECTED_BASELINE_11_RUNTIME, false],
  ["development", gate.EXPECTED_BASELINE_10_RUNTIME, false],
  ["production", "1.0.0-native-baseline-20", false],
])("a locked device on %s with %s opens the labs: %s", (channel, runtimeVersion, opens) => {
  fakeModules.set("updates", { channel, runtimeVersion });
  expect(gate.canAccessNativeBaselineLabs()).toBe(opens);
});

test("a module without its views offers no surface", () => {
  // The module claims a preview surface but provides no view for it. The protocol number is still
  // passed on, while no surface counts as available.
  fakeModules.set("OrvellineNativeSurfaces", { protocolVersion: 8, capabilities: { surfaces: ["preview"] } });
  const { protocol, surfaces, identityConfirmed } = readNativeBaselineSnapshot();
  expect([protocol, surfaces.some(({ available }) => available), identityConfirmed]).toEqual([
    8,
    false,
    false,
  ]);
});

test("a run asks for ten cycles, and a press ends it", async () => {
  const { timers, wait } = createHeldTimers();
  const bench = createSurfacesBench(timers);
  bench.runCycles();
  // Just before the end, nine cycles are counted and the surface is open; the tenth count comes
  // with the closing.
  await wait(12_350);
  expect(bench.state.getSnapshot()).toMatchObject({ open: true, cycles: 9 });
  await wait(5000);
  expect(bench.state.getSnapshot()).toMatchObject({ open: false, cycles: 10 });

  bench.runCycles();
  await wait(700);
  // Pressed during the first cycle of a new run. Five seconds later the count is still 0, so the
  // run has stopped, and it had started again from 0 instead of 10.
  bench.nextChoice();
  await wait(5000);
  expect(bench.state.getSnapshot()).toMatchObject({ open: true, cycles: 0 });
});

test("the stress report picks its percentiles by index, and counts only stalls above 100 ms", () => {
  // Runs from 302 down to 1, so the report has to sort first. In sorted order index i holds i + 1:
  // half of 302 is index 151, which gives 152, and 95 percent is 286.9, cut to index 286, which
  // gives 287. Of the stalls, 100 isn't above the limit and 100.5 is, shown rounded as 101.
  const sends = Array.from({ length: 302 }, (_, index) => 302 - index);
  expect(formatStress(summarizeStress(sends, [100, 100.5], 12_340, 7, 19_840))).toBe(
    "STRESS DONE sends=302 send p50=152ms p95=287ms max=302ms | page stall max=101ms >100ms x1 | total=12.3s cells=7 big=19840",
  );
});

test.each([
  ["ends", () => {}, 5, /^STRESS DONE sends=5 .* big=19840$/],
  ["fails", () => Promise.reject(new RangeError()), 2, /^STRESS FAILED RangeError/],
  ["is left", (cancel: () => void) => cancel(), 3, /^$/],
])("a stress run that %s", async (_, atFirstBurst, sends, report) => {
  const { timers, wait } = createHeldTimers();
  const lines: string[] = [];
  // `cancel` is declared further down, so the first burst must not be sent before `startStress`
  // has returned; reading the constant earlier would throw.
  const send = vi.fn(
    async (text: string): Promise<void> => (text === "burst 0" ? atFirstBurst(cancel) : undefined),
  );
  const cancel = startStress(send, 3, (reported) => lines.push(reported), timers);
  await wait(2000);
  // A failing first burst is the second send and the last. Leaving during that burst ends at three
  // sends and reports nothing.
  expect(send).toHaveBeenCalledTimes(sends);
  expect(lines.join()).toMatch(report);
});

test("the spatial lab's cards close up towards the overview, and a release picks a page and a mode", () => {
  // Progress is held between 0 and 1, so -1 looks like 0 and 2 like 1. At 0.5 each value lies
  // halfway: scale 0.88 between 1 and 0.76, shift 360 between 400 and 320.
  expect([-1, 0.5, 2].map((progress) => spatialCardGeometry(2, 1, 0, progress, 400))).toEqual([
    { scale: 1, radius: 0, translationX: 400 },
    { scale: 0.88, radius: 14, translationX: 360 },
    { scale: 0.76, radius: 28, translationX: 320 },
  ]);
  // Half of the 320 px width is a tie, and the higher page wins it: 1.5 becomes 2, and 0.5 becomes
  // 1. A very fast fling from the first page ends on the last of the three.
  expect([-160, 160].map((drag) => spatialPageTarget(1, drag, 0, 320, 3))).toEqual([2, 1]);
  expect(spatialPageTarget(0, 0, -9000, 320, 3)).toBe(2);
  // The speed must exceed 600 to open the overview from 0.4; exactly 600 doesn't.
  expect([600, 601].map((velocity) => spatialOverviewTarget(0.4, velocity))).toEqual([false, true]);
});

test.each([
  [0, 90, { composerTop: 682, maxContextHeight: 518, targetTop: 560 }],
  [-300, 400, { composerTop: 408, maxContextHeight: 244, targetTop: 132 }],
])(
  "with the keyboard at %i the floating copy of %i px ends above the composer",
  (keyboardHeight, contextHeight, places) => {
    // The copy keeps 32 px from the header and from the composer, so the room is 682 - 100 - 64 =
    // 518, and 90 px start at 682 - 32 - 90 = 560. With the keyboard, given as a negative height,
    // only 244 px remain; the copy of 400 px is limited to that and starts at 132, 32 px below the
    // header.
    const layout = { canvasHeight: 800, bottomInset: 34, headerBottom: 100, composerHeight: 60 };
    expect(focusLabGeometry({ ...layout, keyboardHeight, contextHeight })).toEqual(places);
  },
);
