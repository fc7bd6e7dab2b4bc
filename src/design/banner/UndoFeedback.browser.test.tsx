/*
 * Renders banners in a real browser and drives them by finger, keys and timers, with
 * announcements, haptics, keyboard and window replaced by fakes. Some tests render `UndoFeedback`
 * directly and change its props by `rerender`, which keeps it mounted along with its state; others
 * go through `showBanner` and `BannerHost`. Timeouts run only when a test moves them on, so a
 * lifetime can be checked to the millisecond.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { DAY_MS } from "@/domain";
import { fakeAnnounce } from "@/platform/fakes/announce";
import { fakeHaptics } from "@/platform/fakes/haptics";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { reduceMotion } from "@/platform/fakes/window";
import { touch } from "@/testing/finger";
import { renderThemed } from "@/testing/render";
import { BannerHost } from "./BannerHost";
import { showBanner } from "./banners";
import { UndoFeedback, type UndoFeedbackProps } from "./UndoFeedback";

// Vitest lifts these calls above the imports, so the components get the fakes as well. They are
// the modules imported above, which lets a test read what a component has written.
vi.mock("@/platform/announce", () => import("@/platform/fakes/announce"));
vi.mock("@/platform/input/haptics", () => import("@/platform/fakes/haptics"));
vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));
vi.mock("@/platform/window", () => import("@/platform/fakes/window"));

/**
 * One function for all renders: a new `onDismiss` would restart the lifetime at each `rerender`.
 */
const onDismiss = vi.fn();
const onUndo = vi.fn();
const undo = { label: "Undo the move", hint: "Puts it back" };
const card = () => page.getByTestId("undo-feedback").element();
const banner = (props: Partial<UndoFeedbackProps> = {}) => (
  <UndoFeedback text="Moved" lifetimeMs={1000} onUndo={onUndo} onDismiss={onDismiss} {...props} />
);

beforeEach(() => {
  // Only timeouts are faked; animation frames and the browser's clocks go on in real time.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  vi.clearAllMocks();
  // Without motion a dismissal is reported at once, with no slide to wait for. The test of the
  // slide turns motion on again.
  reduceMotion.set(true);
  fakeAnnounce.texts = [];
  fakeHaptics.cues = [];
});
afterEach(() => void vi.useRealTimers());

// Had the lifetime merely gone on after the lift, its last 100 ms would have run out within the
// 999. Had the new text restarted it, the final 1 ms would not be enough.
test("a finger holds the banner, and lifting it starts the whole lifetime again; a new text doesn't", async () => {
  const screen = await renderThemed(banner());
  vi.advanceTimersByTime(900);
  const finger = touch(card());
  vi.advanceTimersByTime(5000);
  finger.lift();
  vi.advanceTimersByTime(999);
  await screen.rerender(banner({ text: "Moved twice" }));
  expect(onDismiss).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onDismiss).toHaveBeenCalledOnce();
});

// The kind of haptic is settled when the banner mounts, here by its undo, so later props cause no
// other. The outcome has no undo, and is therefore announced as bare text.
test("a busy banner stays and is silent; its outcome is announced without a second haptic", async () => {
  const screen = await renderThemed(banner({ undo }));
  await screen.rerender(banner({ undo, busyLabel: "Undoing" }));
  vi.advanceTimersByTime(5000);
  expect(page.getByRole("button", { name: undo.label }).query()).toBeNull();
  expect(onDismiss).not.toHaveBeenCalled();
  await screen.rerender(banner({ text: "Move undone" }));
  expect(fakeAnnounce.texts).toEqual(["Moved. Undo available at the end of the screen.", "Move undone"]);
  expect(fakeHaptics.cues).toEqual(["success"]);
});

// The day-long banner stays with the first host and "Copied" goes to the last. If the layer drew
// both, a new `UndoFeedback` would mount for "New version" and announce it again.
test("a banner that stays all day is announced once, however often a layer with banners of its own comes and goes", async () => {
  const screen = await renderThemed([<BannerHost key="app" />]);
  showBanner({ topic: "update", text: "New version", lifetimeMs: DAY_MS, outlivesScreen: true });
  await expect.poll(() => fakeAnnounce.texts).toEqual(["New version"]);
  // The keys keep the first host mounted while the layer joins it.
  await screen.rerender([<BannerHost key="app" />, <BannerHost key="layer" />]);
  showBanner({ topic: "copy", text: "Copied", lifetimeMs: 1000 });
  await expect.poll(() => fakeAnnounce.texts).toEqual(["New version", "Copied"]);
});

/** The events that Chromium makes up for a screen reader's press. */
function pressAsChromiumDoes(): void {
  const mouse = { bubbles: true, pointerType: "mouse", width: 1, height: 1 };
  document.body.dispatchEvent(new PointerEvent("pointerdown", mouse));
  // A real mouse press has a `detail` of 1 here; only the click below has the 1 that a real one
  // would have.
  document.body.dispatchEvent(new MouseEvent("mousedown", { bubbles: true, detail: 0 }));
  document.body.dispatchEvent(new PointerEvent("pointerup", mouse));
  document.body.dispatchEvent(new PointerEvent("click", { ...mouse, detail: 1 }));
}

// The last column is the lifetime to expect: the banner's own 1000 after a mouse, else the larger
// of 1000 and 20,000.
test.each([
  ["a mouse", () => userEvent.click(document.body), 1000],
  ["a key", () => userEvent.keyboard("{Enter}"), 20_000],
  ["a screen reader, which only clicks", () => document.body.click(), 20_000],
  ["a screen reader in Chromium", pressAsChromiumDoes, 20_000],
])("after a press by %s the undo is offered long enough to reach it", async (_, press, lifetimeMs) => {
  // The press must come before the banner, which reads once, as it mounts, whether keys lead.
  const screen = await renderThemed(null);
  await press();
  await screen.rerender(banner({ undo }));
  vi.advanceTimersByTime(lifetimeMs - 1);
  expect(onDismiss).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onDismiss).toHaveBeenCalledOnce();
});

test("a finger that slips on the button presses it, and one that swipes from there dismisses", async () => {
  await renderThemed(banner({ undo }));
  const button = page.getByRole("button", { name: undo.label }).element() as HTMLElement;
  // 14 is past the 6 that start a drag elsewhere on the card, but short of the 16 that a button
  // asks for. The 30 below passes both that and the release distance of 24.
  touch(button).move(3, -14).lift();
  button.dispatchEvent(new MouseEvent("click", { bubbles: true, detail: 1 }));
  expect([onUndo.mock.calls.length, onDismiss.mock.calls.length]).toEqual([1, 0]);
  touch(button).move(0, -30).lift();
  expect(onDismiss).toHaveBeenCalledOnce();
});

// With motion on, the swipe only begins the slide, so nothing is reported until the timers run.
// The lifetime's own timer may then ask for a dismissal as well, yet the count must stay at one.
test("a swipe, a second drag and the timer during the slide dismiss once", async () => {
  reduceMotion.set(false);
  await renderThemed(banner({ lifetimeMs: 50 }));
  touch(card()).move(0, -25).lift();
  touch(card()).move(0, -60).lift();
  expect(onDismiss).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(onDismiss).toHaveBeenCalledOnce();
});

test("pulled down it stays for good; without its buttons Escape closes it", async () => {
  const screen = await renderThemed(banner({ undo }));
  // 25 is just over the release distance of 24, and with an undo on offer that expands the banner,
  // which pauses its lifetime.
  touch(card()).move(0, 25).lift();
  vi.runAllTimers();
  await page.getByTestId("undo-feedback-actions").getByRole("button", { name: undo.label }).click();
  // The banner stays expanded though its undo has gone, so no lifetime runs and Escape is heard
  // from the whole document.
  await screen.rerender(banner({ text: "Move undone" }));
  vi.runAllTimers();
  expect([onUndo.mock.calls.length, onDismiss.mock.calls.length]).toEqual([1, 0]);
  await userEvent.keyboard("{Escape}");
  expect(onDismiss).toHaveBeenCalledOnce();
});

test("the keyboard's focus holds it, but not once the focused button has gone", async () => {
  const screen = await renderThemed(banner({ undo }));
  await userEvent.keyboard("{Tab}{Enter}");
  vi.runAllTimers();
  expect([onUndo.mock.calls.length, onDismiss.mock.calls.length]).toEqual([1, 0]);
  // Losing the undo changes the key given to `useBannerHold`, which then reads the focus anew,
  // finds none in the card and lets the lifetime start.
  await screen.rerender(banner({ text: "Move undone" }));
  vi.runAllTimers();
  expect(onDismiss).toHaveBeenCalledOnce();
});

test.each([40, 150])(
  "a banner stands below a header of %i px, also where the keyboard has moved that, and below any row of buttons",
  async (height) => {
    await renderThemed(
      <>
        <header style={{ height, flex: "none" }} />
        {banner()}
      </>,
    );
    const top = () => card().parentElement?.offsetTop;
    // A header of 40 counts as 60 and gives 64; one of 150 gives 154.
    expect(top()).toBe(Math.max(height, 60) + 4);
    for (const header of document.querySelectorAll("header")) header.style.height = "160px";
    fakeKeyboard.hide();
    await expect.poll(top).toBe(164);
  },
);

// Both cases expect 150 + 4. The first header is drawn from -300 to -150 but laid out at 0; the
// second is laid out at 500 but drawn at 0. Neither the drawn nor the laid-out edge alone would do
// for both.
test.each([
  ["to which a card still brings it back", { top: 0, transform: "translateY(-300px)" }],
  ["to which the keyboard has lifted it", { top: 500, transform: "translateY(-500px)" }],
])("a banner stands below a header's place, %s", async (_, place) => {
  await renderThemed(
    <>
      <div style={{ position: "absolute", ...place }}>
        <header style={{ height: 150 }} />
      </div>
      {banner()}
    </>,
  );
  expect(page.getByTestId("undo-feedback-position").element()).toHaveStyle({ top: "154px" });
});

test("a banner that came while it had to make way stands below the header as well", async () => {
  const header = <header key="header" style={{ height: 150, flex: "none" }} />;
  const screen = await renderThemed([
    header,
    <BannerHost key="app" />,
    <div key="words" data-fills-screen />,
  ]);
  showBanner({ topic: "update", text: "New version", lifetimeMs: DAY_MS, outlivesScreen: true });
  await expect.element(page.getByTestId("undo-feedback")).not.toBeVisible();
  // The key keeps the host, and with it the banner that mounted unseen, so that same banner has to
  // find its place at 150 + 4.
  await screen.rerender([header, <BannerHost key="app" />]);
  await expect.poll(() => card().parentElement?.offsetTop).toBe(154);
});
