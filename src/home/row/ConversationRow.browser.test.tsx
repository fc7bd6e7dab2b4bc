/*
 * Checks in a browser what the row owes to time, styles and pointers: a timestamp that turns at
 * midnight, a first line that rearranges in a large font, and an actions button that shows on
 * hover. Only the first test fakes the clock, and real timers return after each.
 */
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderCounts } from "@/diagnostics/performanceProbes";
import { listen } from "@/lib/listen";
import { conversationRow } from "@/testing/conversationRows";
import { renderThemed } from "@/testing/render";
import { ConversationRow } from "./ConversationRow";

const MINUTE_MS = 60_000;

afterEach(() => void vi.useRealTimers());

test("a row in view follows the day, also after a sleep that stopped the timers, and is drawn once for each", async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 11, 18, 5), toFake: ["Date", "setTimeout", "clearTimeout"] });
  await renderThemed(<ConversationRow conversation={conversationRow("Trip", { timestamp: Date.now() })} />);
  const row = page.getByRole("button").element();
  // All rows are counted under one name, so only the difference from here tells of this row.
  const before = renderCounts.get("home_row") ?? 0;
  // The time is the last part of the label that `rowTexts` joins with commas.
  const seen = () => [row.ariaLabel?.split(", ").at(-1), (renderCounts.get("home_row") ?? 0) - before];

  // One millisecond short of midnight: the time still stands, and no extra drawing has happened.
  await vi.advanceTimersByTimeAsync(new Date(2026, 2, 12).getTime() - Date.now() - 1);
  expect(seen()).toEqual([expect.stringMatching(/^6:05\sPM$/), 0]);
  await vi.advanceTimersByTimeAsync(1);
  expect(seen()).toEqual(["Yesterday", 1]);
  // Moves the clock without firing timers, as a sleep does. Within a minute of timers the row must
  // catch up, and nine days back reads as a date.
  vi.setSystemTime(new Date(2026, 2, 20, 9));
  await vi.advanceTimersByTimeAsync(MINUTE_MS);
  expect(seen()).toEqual(["Mar 11", 2]);
});

test("in a large font the title has the whole line, and the time stands beneath", async () => {
  await page.viewport(390, 844);
  await renderThemed(<ConversationRow conversation={conversationRow("A long walk to the harbour")} />);
  const box = (text: string | RegExp) => page.getByText(text).element().getBoundingClientRect();
  const isBeneath = () => box(/\d\sPM|\d\sAM|\//).top > box("A long walk").bottom - 1;
  expect(isBeneath()).toBe(false);
  // Measured straight afterwards with no render asked for, so the styles alone must move the time.
  document.documentElement.style.setProperty("--font-scale", "1.65");
  expect(isBeneath()).toBe(true);
  expect(box("A long walk").width).toBeGreaterThan(250);
});

test("the button for its actions shows for a mouse, but not for the hover that a finger's tap brings", async () => {
  await page.viewport(390, 844);
  await renderThemed(<ConversationRow conversation={conversationRow("Trip")} onAction={() => {}} />);
  const row = page.getByText("Trip");
  const button = page.getByRole("button", { name: "Actions for Trip" }).element().parentElement as Element;
  const isShown = () => getComputedStyle(button).pointerEvents === "auto";

  // The browser makes that hover up without a pointer of its own.
  const hearAgain = listen(window, "pointermove", (event) => event.stopImmediatePropagation(), {
    capture: true,
  });
  await userEvent.hover(row);
  // `:hover` matches, yet the button stays hidden: the move was stopped at the window, so
  // `noteHover` never set `data-hovered`.
  expect([button.parentElement?.matches(":hover"), isShown()]).toEqual([true, false]);
  hearAgain();
  // Another position makes the mouse really move, which sends the `pointermove` the row needs.
  await userEvent.hover(row, { position: { x: 5, y: 5 } });
  expect(isShown()).toBe(true);
  await userEvent.unhover(row);
  expect(isShown()).toBe(false);
});
