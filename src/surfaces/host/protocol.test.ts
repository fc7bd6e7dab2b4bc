/*
 * Pins what the host relies on when it talks to a native module: presentation numbers held in
 * range, stale or malformed events refused, support read from the module's own lists, and a trace
 * without broken frames.
 */
import { expect, test } from "vitest";
import { reconcileSurfaceEvent, type SurfaceEvent, surfaceTelemetry } from "./events";
import {
  supportsSurface,
  supportsTouchTargets,
  surfacePresentation,
  TOUCH_TARGETS_INTERACTION,
} from "./protocol";

// Numbers out of range are clamped, so a fraction of 2 becomes 0.85 and a radius of -3 becomes 0,
// while NaN takes the default 0.5. An explicit "edge" counts as no choice, so the focus surface
// gets its usual "grip".
test.each([
  [
    { surface: "focus-surface", interactiveRegion: "edge" },
    { cardScale: 0.96, interactiveRegion: "grip" },
  ],
  [{ surface: "profile-sidebar" }, { cardScale: 0.94, interactiveRegion: "edge", velocityThreshold: 600 }],
  [
    { surface: "preview", revealFraction: 2, cornerRadius: -3, snapThreshold: Number.NaN, dim: "none" },
    { revealFraction: 0.85, cornerRadius: 0, snapThreshold: 0.5, dim: "none" },
  ],
] as const)("the presentation of %o", (inputs, expected) => {
  const presentation = surfacePresentation(inputs);
  expect(presentation).toMatchObject(expected);
  // A finished presentation passes through unchanged, so filling it in twice gives the same
  // result.
  expect(surfacePresentation({ surface: inputs.surface, ...presentation })).toEqual(presentation);
});

// Each change is laid over a valid event numbered 5. The same number is still accepted; a lower or
// fractional one is not.
test.each([
  [{}, 5],
  [{ seq: 4 }, null],
  [{ seq: 5.5 }, null],
  [{ contextId: "other" }, null],
  [{ surface: "preview" }, null],
  [{ progress: 1.01 }, null],
  [{ velocity: null }, null],
  [{ kind: "commit", from: "open", to: "open", source: "prop" }, 5],
  [{ kind: "close", source: "wind" }, null],
  [{ kind: "wave" }, null],
])("after number 5, an event with %o gives %s", (change, expected) => {
  const event = {
    kind: "progress",
    phase: "step",
    progress: 1,
    contextId: "a",
    surface: "lab-sidebar",
    seq: 5,
  };
  expect(reconcileSurfaceEvent("a", 5, { ...event, ...change } as SurfaceEvent)).toBe(expected);
});

// Touch targets are read without regard to the version, so a module of version 7 still reports
// them. A caller has to ask for the surface too.
test("a module of another protocol serves no surface", () => {
  const capabilities = { surfaces: ["lab-sidebar"], interactions: [TOUCH_TARGETS_INTERACTION] };
  const old = { protocolVersion: 7, capabilities };
  expect([supportsSurface(old), supportsTouchTargets(old), supportsSurface(null)]).toEqual([
    false,
    true,
    false,
  ]);
  expect(supportsSurface({ ...old, protocolVersion: 8 })).toBe(true);
});

test("the trace keeps a frame only when it is whole", () => {
  const frame = { width: 1, height: 2, safeTop: 0, safeBottom: 0, safeLeft: 0, safeRight: 0 };
  const step = { kind: "progress", phase: "step", progress: 0.5 } as const;
  const kept = { progress: 0.5, velocity: 0, gestureState: "step" };
  expect(surfaceTelemetry({ ...step, frame })).toEqual({ ...kept, frame });
  // One bad number drops the whole frame, but the rest of the sample stays.
  expect(surfaceTelemetry({ ...step, frame: { ...frame, width: Number.NaN } })).toEqual(kept);
});
