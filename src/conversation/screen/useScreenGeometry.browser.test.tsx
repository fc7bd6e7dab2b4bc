/*
 * Checks that the dock's height stays right when a growth ends between two reports of it.
 */
import { expect, test } from "vitest";
import { renderHook } from "vitest-browser-react";
import { beginComposerGrowth, endComposerGrowth } from "@/design/motion/composerGrowth";
import { useScreenGeometry } from "./useScreenGeometry";

test("the dock's last height counts, also when it is reported just after its growth has ended", async () => {
  const { result, act } = await renderHook(() => useScreenGeometry("growing"));
  await act(() => result.current.onDockHeight?.(72));
  await act(() => beginComposerGrowth(100));
  expect(result.current.dock).toBe(172);

  // React still draws 172 here, while the settled growth has just queued 126. Skipping the last
  // report as unchanged would leave 126.
  await act(() => {
    result.current.onDockHeight?.(126);
    endComposerGrowth();
    result.current.onDockHeight?.(172);
  });
  expect(result.current.dock).toBe(172);
});
