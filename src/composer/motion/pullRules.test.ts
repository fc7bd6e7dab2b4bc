/*
 * Pins the edges of the two pull rules: 28 px commits by distance alone, while 20 px also needs a
 * velocity of at least 700.
 */
import { expect, it } from "vitest";
import { pullDisplacement, shouldDismissPull } from "./pullRules";

it.each([
  [27, 0, true, false],
  [28, 0, true, true],
  [20, 800, true, true],
  [20, 600, true, false],
  [80, -1, true, false],
  [80, 900, false, false],
])("a pull of %i at %i a second, completed %s, commits: %s", (distance, velocity, completed, commits) => {
  expect(shouldDismissPull(distance, velocity, completed)).toBe(commits);
});

// The pull is damped before it is limited: 50 * 0.3 gives 15, while 200 * 0.3 gives 60 and is cut
// to 24.
it.each([
  [50, false, 15],
  [200, false, 24],
  [-50, false, 0],
  [50, true, 0],
  [-200, true, -24],
])("a pull of %i, closed %s, moves the composer by %i", (distance, closed, displacement) => {
  expect(pullDisplacement(distance, closed)).toBe(displacement);
});
