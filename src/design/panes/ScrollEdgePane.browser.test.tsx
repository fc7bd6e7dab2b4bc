/*
 * Checks in a real browser how a pane combines its measured header, the surrounding sheet's edges
 * and the backdrop colour, and how the two keyboard hooks differ while a keyboard moves. The pane
 * prints the two insets it hands to its content, so they can be read as text.
 */
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { renderHook } from "vitest-browser-react";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { renderThemed } from "@/testing/render";
import { BackdropColorProvider, SheetEdgeContext } from "./paneContexts";
import { ScrollEdgePane } from "./ScrollEdgePane";
import { useKeyboardHeight, useSheetKeyboardHeight } from "./useKeyboardHeight";

vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

const pane = (
  <ScrollEdgePane header={<div style={{ height: 100 }} />}>
    {(top, bottom) => `${top} and ${bottom}`}
  </ScrollEdgePane>
);
const blur = (edge: string) => page.getByTestId(`edge-blur-${edge}`);

test("the content starts under the measured header, behind a gradient of the background", async () => {
  await renderThemed(pane);
  await expect.element(page.getByText("100 and 0")).toBeVisible();
  // The blur reaches 16px below the measured header: 100 + 16.
  await expect.element(blur("top")).toHaveStyle({ height: "116px" });
  // The browser writes the six-digit hex back as rgb and drops 180deg, the default direction of a
  // gradient.
  expect(blur("top").element().getAttribute("style")).toContain("linear-gradient(rgb(247, 242, 232)");
  expect(blur("bottom").query()).toBeNull();
});

test("a sheet's edges are kept clear, and a translucent backdrop is drawn as a fill", async () => {
  await renderThemed(
    <SheetEdgeContext value={{ top: 10, bottom: 20 }}>
      <BackdropColorProvider value="rgba(0, 0, 0, 0.34)">{pane}</BackdropColorProvider>
    </SheetEdgeContext>,
  );
  // The sheet's top edge is padding inside the measured header, hence 100 + 10.
  await expect.element(page.getByText("110 and 20")).toBeVisible();
  // The blur covers the sheet's edge and 28px more: 20 + 28. An rgba colour isn't six-digit hex,
  // so EdgeBlur fills with it at half opacity.
  await expect.element(blur("bottom")).toHaveStyle({ height: "48px", opacity: "0.5" });
});

test("a sheet's keyboard height rises with the keyboard's start and falls with its end", async () => {
  fakeKeyboard.reset({ height: 300 });
  const { result, act } = await renderHook(() => [useKeyboardHeight(), useSheetKeyboardHeight()]);
  await act(() => fakeKeyboard.start(0));
  // A start at 0 doesn't lower the sheet's value, which is the larger of the settled 300 and the
  // reported 0.
  expect(result.current).toEqual([300, 300]);
  await act(() => fakeKeyboard.end());
  expect(result.current).toEqual([0, 0]);
  await act(() => fakeKeyboard.start(310));
  // No end of the movement has been reported yet, so the settled height stays 0 while the sheet's
  // already rises.
  expect(result.current).toEqual([0, 310]);
});
