/*
 * Drives the real sheet through touches, Back, clicks and prop changes, with only the keyboard and
 * the window faked. The tests share one `onDismiss` mock, and most end by checking that the sheet
 * has gone and that the mock was called once, whichever routes closed it. Positions follow from
 * the fixed window set before each test.
 */
import { StrictMode } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { fakeWindow, frameRect, safeAreaInsets } from "@/platform/fakes/window";
import { offerBack } from "@/platform/routing/back";
import { touch } from "@/testing/finger";
import { renderWithHosts } from "@/testing/render";
import { ResourceSheet, type ResourceSheetProps } from "./ResourceSheet";
import { ResourceSheetHeader } from "./ResourceSheetHeader";
import { LIST_SHEET_DETENTS } from "./snapPoints";

vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));
vi.mock("@/platform/window", () => import("@/platform/fakes/window"));

const onDismiss = vi.fn();
const body = page.getByTestId("js-sheet");
const dragZone = () => page.getByTestId("sheet-drag-zone").element();
const screenTransform = () => page.getByTestId("sheet-depth-screen").element().style.transform;
/**
 * The height has its target value from the first render, so only the missing transform shows that
 * the rise has ended.
 */
const restsAt = (height: number) =>
  expect.element(body).toHaveStyle({ height: `${height}px`, transform: "none" });

/**
 * Props given by a test come after the defaults and replace them. "Done" uses the content's own
 * `close`, which doesn't pass through the `dismissible` check.
 */
function Sheet({ title = "Move to", ...sheet }: Partial<ResourceSheetProps> & { title?: string }) {
  return (
    <ResourceSheet snapPoints={LIST_SHEET_DETENTS} onDismiss={onDismiss} {...sheet}>
      {({ close }) => <ResourceSheetHeader title={title} confirm={{ label: "Done", onPress: close }} />}
    </ResourceSheet>
  );
}

async function isDismissedOnce() {
  await expect.element(body).not.toBeInTheDocument();
  expect(onDismiss).toHaveBeenCalledOnce();
}

beforeEach(() => {
  onDismiss.mockClear();
  // By keys, the first control would have the focus.
  document.documentElement.dataset.pointer = "touch";
  fakeKeyboard.reset();
  // With the top inset of 24 and the sheet's margin of 8, 768 of the 800 remain, so "50%" and
  // "92%" fit unclipped as 400 and 736.
  frameRect.set({ x: 0, y: 0, width: 390, height: 800 });
  safeAreaInsets.set({ top: 24, right: 0, bottom: 0, left: 0 });
});

test("a list sheet rests low, stands on a keyboard, is dragged up, and dragged away", async () => {
  await renderWithHosts(<Sheet />);
  await expect.element(page.getByRole("dialog", { name: "Move to" })).toHaveFocus();
  await restsAt(400);
  // The keyboard leaves 768 - 300 = 468, which cuts the upper snap to 468; a sheet on a keyboard
  // takes its highest snap.
  fakeKeyboard.show(300);
  await expect.element(body).toHaveStyle({ height: "468px", bottom: "300px" });
  fakeKeyboard.hide();
  await restsAt(400);
  // The finger leaves the sheet near 600, past the midpoint of 568, so it settles at 736.
  touch(dragZone()).move(0, -200).lift();
  await restsAt(736);
  // A cancelled drag goes back to the snap it came from, however far it went. The same drag when
  // lifted leaves about 136 visible, under 70% of 400, and closes.
  touch(dragZone()).move(0, 600).cancel();
  await restsAt(736);
  touch(dragZone()).move(0, 600).lift();
  await isDismissedOnce();
});

test("Back, a drag, the content and the owner together close it once", async () => {
  const screen = await renderWithHosts(<Sheet />);
  await restsAt(400);
  const done = page.getByRole("button", { name: "Done" }).element() as HTMLElement;
  const finger = touch(dragZone()).move(0, -50);
  // Back comes while the finger is still down. The rest of the drag, the click and the owner's
  // `open={false}` then find the sheet already closing and must not report a second time.
  offerBack();
  finger.move(0, -300).lift();
  done.click();
  await screen.rerender(<Sheet open={false} />);
  await isDismissedOnce();
  // Turning `open` true again neither brings the sheet back nor dismisses it again, since showing
  // it takes a new mount.
  await screen.rerender(<Sheet />);
  await isDismissedOnce();
});

/**
 * Frames and timeouts wait until a test runs them, which keeps a sheet in the middle of its slide.
 * Only these four are faked, so promises still resolve.
 */
const holdMotion = () =>
  vi.useFakeTimers({
    toFake: ["setTimeout", "clearTimeout", "requestAnimationFrame", "cancelAnimationFrame"],
  });

test("a tap beside the sheet leaves it, but not one where it still rises", async () => {
  const onLeave = vi.fn();
  holdMotion();
  await renderWithHosts(<Sheet onLeave={onLeave} />);
  const scrim = page.getByRole("button", { name: "Close" }).element();
  const { bottom } = scrim.getBoundingClientRect();
  const tapAt = (clientY: number) => scrim.dispatchEvent(new MouseEvent("click", { bubbles: true, clientY }));
  // The sheet will rest 400 above the bottom. A tap at 390 lies where it is about to arrive and is
  // ignored; one at 410 lies beside it and counts.
  tapAt(bottom - 390);
  expect(onLeave).not.toHaveBeenCalled();
  tapAt(bottom - 410);
  expect(onLeave).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

test.each([
  ["its owner", false, "Move to"],
  ["the user", true, "Cleared"],
])("closed by %s (open: %s), it leaves showing '%s'", async (_, open, shown) => {
  holdMotion();
  const screen = await renderWithHosts(<Sheet />);
  // Held from before the close, so its last text can still be read after the sheet has left the
  // document.
  const content = page.getByTestId("resource-sheet-content").element() as HTMLElement;
  if (open) offerBack();
  await screen.rerender(<Sheet open={open} title="Cleared" />);
  // A second render while frozen checks that the old title lasts: each comparison is with the
  // props last drawn, which are still the unfrozen ones. After Back the owner hasn't closed the
  // sheet, so its content keeps updating.
  await screen.rerender(<Sheet open={open} title="Cleared" showHandle={false} />);
  vi.runAllTimers();
  vi.useRealTimers();
  await isDismissedOnce();
  expect([content.textContent, content.inert]).toEqual([shown, !open]);
});

test("an undismissible sheet ignores the user, but not its content", async () => {
  await renderWithHosts(<Sheet dismissible={false} />);
  await restsAt(400);
  // Back counts as handled even though the sheet stays, so it goes no further.
  expect(offerBack()).toBe(true);
  await page.getByRole("button", { name: "Close" }).click({ position: { x: 5, y: 5 } });
  // Only about 10 would stay visible, but without permission to close, the pose never drops below
  // the lowest snap.
  touch(dragZone()).move(0, 390).lift();
  await restsAt(400);
  await page.getByRole("button", { name: "Done" }).click();
  await isDismissedOnce();
});

// Strict mode runs mount effects twice in development, so the close is requested twice and must
// still give one dismissal.
test("mounted closed, it is dismissed once", async () => {
  await renderWithHosts(
    <StrictMode>
      <Sheet open={false} />
    </StrictMode>,
  );
  await isDismissedOnce();
});

test("the screen recedes once for two sheets, and Back closes the upper one only", async () => {
  const sheets = (upper: boolean) => (
    <>
      <Sheet />
      {upper && <Sheet title="Upper" />}
    </>
  );
  const screen = await renderWithHosts(sheets(false));
  await screen.rerender(sheets(true));
  // Full depth is 1 - 0.06 = 0.94; a second sheet doesn't shrink the screen further.
  await expect.poll(screenTransform).toBe("scale(0.94)");
  expect(body.first().element().closest("[inert]")).not.toBeNull();
  offerBack();
  await expect.poll(() => body.all().length).toBe(1);
  // One sheet is still counted, so the screen stays back and the status bar stays dark until the
  // second Back.
  expect([screenTransform(), fakeWindow.themeColor]).toEqual(["scale(0.94)", "#000000"]);
  await expect.element(page.getByRole("dialog", { name: "Move to" })).toHaveFocus();
  offerBack();
  await expect.poll(screenTransform).toBe("");
  expect(fakeWindow.themeColor).toBe("#F7F2E8");
});
