/*
 * Drives the surface host with real layout, mostly through its web drawing and once through fake
 * native views. A small owner holds the open state and feeds each commit back as a prop, so a
 * gesture goes the whole way from finger to commit to new draw. Whether the card or the pane is
 * `inert` tells which of the two is in use, and so whether the surface is open. The tests cover
 * dragging, closing, the order of Back handlers, input during a movement, and the change from
 * native views to the fallback.
 */
import { Profiler, useState } from "react";
import { flushSync } from "react-dom";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { fakeModules } from "@/platform/fakes/modules";
import { addBackHandler, pressBack } from "@/platform/routing/back";
import { touch } from "@/testing/finger";
import { frames } from "@/testing/frames";
import { renderThemed } from "@/testing/render";
import type { NativeSurfaceHostProps } from "./hostProps";
import { NativeSurfaceForeground, NativeSurfaceHost, NativeSurfaceRevealed } from "./NativeSurfaceHost";
import type { NativeHostProps } from "./nativeViews";
import { TOUCH_TARGETS_INTERACTION } from "./protocol";

vi.mock("@/platform/modules", () => import("@/platform/fakes/modules"));
// The fake modules are shared by all tests here; left in place, the native views of one test would
// serve the next.
afterEach(() => fakeModules.clear());

/**
 * `open` is only the starting value. Other props override the defaults, but `onCommit` stands
 * after them, so the owner's state follows the host in every test.
 */
function Owner({ open: startsOpen = false, ...props }: Partial<NativeSurfaceHostProps>) {
  const [open, setOpen] = useState(startsOpen);
  return (
    <NativeSurfaceHost
      {...{ contextId: "a", surface: "profile-sidebar", colorScheme: "light", testID: "host" }}
      {...{ open, reducedMotion: true, reducedTransparency: false, ...props }}
      onCommit={({ to }) => setOpen(to === "open")}
    >
      <NativeSurfaceRevealed testID="pane" aria-label="Pane" />
      <NativeSurfaceForeground testID="card">
        <button type="button" data-testid="opener" onClick={() => setOpen(true)} />
      </NativeSurfaceForeground>
    </NativeSurfaceHost>
  );
}

const element = (id: string) => page.getByTestId(id).element() as HTMLElement;

/**
 * Places an empty element at x, y within the host and starts the touch on it. The element isn't
 * removed afterwards.
 */
function touchAt(x: number, y: number) {
  const spot = element("host").appendChild(document.createElement("div"));
  spot.style.cssText = `position: absolute; left: ${x}px; top: ${y}px`;
  return touch(spot);
}

/**
 * `force` skips the check that the host itself would receive the click, since its own content lies
 * over that point.
 */
const clickAt = (x: number, y: number) => page.getByTestId("host").click({ position: { x, y }, force: true });

test("the drawer follows a finger without a draw, and leaves no transform on what rests in front", async () => {
  const onRender = vi.fn();
  await renderThemed(
    <Profiler id="surface" onRender={onRender}>
      <Owner />
    </Profiler>,
  );
  await frames(2);
  // From x 20 and from x 370 a drag to the left must not open the drawer, though one from 300 does
  // so below.
  for (const x of [20, 370]) touchAt(x, 300).move(-300, 0).lift();
  expect([element("card").style.transform, element("pane").inert]).toEqual(["", true]);

  // Forgets the draws of mounting, so that only those during the drag would count. The finger is
  // lifted after the check, because the lift commits and the owner then draws.
  onRender.mockClear();
  const finger = touchAt(300, 300).move(-9, 0).move(-200, 30);
  expect(element("card").style.transform).toMatch(/^translate\(-200px/);
  expect(onRender).not.toHaveBeenCalled();
  finger.lift();
  await expect.element(page.getByRole("dialog", { name: "Pane" })).toBeVisible();
  expect(element("pane").style.transform).toBe("");

  // The same drag of 250 to the right leaves the drawer open when it starts at x 120, and closes
  // it from x 50.
  touchAt(120, 300).move(250, 0).lift();
  expect(element("pane").inert).toBe(false);
  touchAt(50, 300).move(250, 0).lift();
  expect([element("card").style.transform, element("pane").inert]).toEqual(["", true]);
});

test.each([
  ["a tap on the card", () => clickAt(100, 400)],
  ["a drag on the card", () => touchAt(100, 400).move(0, -200).lift()],
  ["Escape", () => userEvent.keyboard("{Escape}")],
])("a reveal is closed by %s, not by a tap in its band", async (_, act) => {
  const onClose = vi.fn();
  await renderThemed(<Owner surface="context-reveal" open onClose={onClose} />);
  await frames(2);
  // Aims three pixels above the card's top edge. Both rectangles are measured in the window, so
  // the host's top is subtracted to get a position inside the host.
  await clickAt(
    100,
    element("card").getBoundingClientRect().top - element("host").getBoundingClientRect().top - 3,
  );
  expect(element("card").inert).toBe(true);
  await act();
  // Exactly one call also proves that the earlier tap in the band didn't close anything.
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
  expect(element("card").inert).toBe(false);
});

test("Back goes to the sheet that lies over a reveal, also if the reveal opened later", async () => {
  const sheet = vi.fn(() => true);
  // Registered before the reveal is drawn, so a plain rule of “latest handler first” would give
  // Back to the reveal. The handler answers true, which means that it has dealt with the press.
  onTestFinished(addBackHandler(sheet, "layer"));
  await renderThemed(<Owner surface="context-reveal" open />);
  pressBack();
  expect([sheet.mock.calls.length, element("card").inert]).toEqual([1, true]);
});

// The drag goes against the direction of the reveal in both rows: 200 downwards leaves a reveal
// “up” open, 200 upwards closes a reveal “down”.
test.each([
  ["up", 200, true],
  ["down", -200, false],
] as const)(
  "a card that still moves takes no tap, and a drag only if a finger pulled it: %s",
  async (revealDirection, dy, stays) => {
    await renderThemed(
      <Owner surface="context-reveal" reducedMotion={false} revealDirection={revealDirection} />,
    );
    await frames(2);
    // Draws the open state at once, so that the next touch meets the card at the start of its
    // movement. `reducedMotion` is false for the same reason: without movement there would be
    // nothing to test.
    flushSync(() => element("opener").click());
    touchAt(100, 400).lift();
    const { left, top } = element("host").getBoundingClientRect();
    const place = { clientX: left + 100, clientY: top + 400 };
    // The click is sent by hand after the touch, with `detail: 1` as for a single pointer click;
    // one from the keyboard has 0.
    element("host").dispatchEvent(new MouseEvent("click", { detail: 1, ...place }));
    expect(element("card").inert).toBe(true);
    touchAt(100, 400).move(0, dy).lift();
    await frames(2);
    expect(element("card").inert).toBe(stays);
  },
);

test("native views serve until they give up; what they send afterwards is dropped", async () => {
  // Passes the children through, so the owner's content is still drawn, and records the props that
  // the host hands to its native view.
  const drawn = vi.fn(({ children }: NativeHostProps) => children);
  fakeModules.set("updates", { runtimeVersion: "1.0.0-native-baseline-9" });
  fakeModules.set("OrvellineNativeSurfaces", {
    protocolVersion: 8,
    capabilities: { surfaces: ["profile-sidebar"], interactions: [TOUCH_TARGETS_INTERACTION] },
    views: { NativeSurfaceHost: drawn, NativeSurfaceSlot: () => null },
  });
  // One list for all callbacks, to check their order. An implementation name is added only if it
  // differs from the last entry, so repeated reports don't show.
  const log: string[] = [];
  await renderThemed(
    <Owner
      onImplementation={(name) => log.at(-1) !== name && log.push(name)}
      onRejectedEvent={() => log.push("rejected")}
      onNativeAction={({ action }) => log.push(action)}
      onClose={({ seq }) => log.push(`close ${seq}`)}
    />,
  );
  // Taken while the native view is in use; the same callback is called again after the fallback
  // has replaced it, like a late event.
  const native = drawn.mock.lastCall?.[0];
  const giveUp = { contextId: "a", surface: "profile-sidebar", seq: 7, action: "host-unavailable" } as const;
  native?.onNativeAction({ ...giveUp, contextId: "other" });
  native?.onNativeAction(giveUp);
  await expect.poll(() => log.at(-1)).toBe("fallback");
  native?.onNativeAction(giveUp);
  // The event for another context is rejected. The valid one is passed on and brings a close,
  // numbered 1 and not 7, although the drawer was never open; then the fallback takes over. Its
  // repetition leaves no entry at all, not even “rejected”.
  expect(log).toEqual(["native", "rejected", "host-unavailable", "close 1", "fallback"]);
});
