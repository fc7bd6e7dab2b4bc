/*
 * Exercises the growth counter and its signals. The counter is module state shared by both tests,
 * so each has to bring it back to 0.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import {
  beginComposerGrowth,
  composerIsGrowing,
  endComposerGrowth,
  onComposerGrowthPlanned,
  onComposerGrowthSettled,
  planComposerGrowth,
} from "./composerGrowth";

test("overlapping growths settle once, when the last one ends", () => {
  const planned = vi.fn();
  const settled = vi.fn();
  onTestFinished(onComposerGrowthPlanned(planned));
  onTestFinished(onComposerGrowthSettled(settled));
  // Plans nothing, because a change of 0 isn't announced.
  beginComposerGrowth();
  beginComposerGrowth(-20);
  planComposerGrowth(44);
  endComposerGrowth();
  expect(planned.mock.calls).toEqual([[-20], [44]]);
  expect([composerIsGrowing(), settled.mock.calls.length]).toEqual([true, 0]);
  endComposerGrowth();
  expect([composerIsGrowing(), settled.mock.calls.length]).toEqual([false, 1]);
});

test("an end without a begin still settles, and doesn't swallow the next growth", () => {
  const settled = vi.fn();
  onTestFinished(onComposerGrowthSettled(settled));
  // The count stays at 0 here. At -1, the next begin would only reach 0 and wouldn't count as
  // growing.
  endComposerGrowth();
  expect(settled).toHaveBeenCalledOnce();
  beginComposerGrowth();
  expect(composerIsGrowing()).toBe(true);
  endComposerGrowth();
});
