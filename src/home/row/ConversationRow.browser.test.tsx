import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { renderCounts } from "@/diagnostics/performanceProbes";
import { conversationRow } from "@/testing/conversationRows";
import { renderThemed } from "@/testing/render";
import { ConversationRow } from "./ConversationRow";

const MINUTE_MS = 60_000;

afterEach(() => void vi.useRealTimers());

test("a row in view follows the day, also after a sleep that stopped the timers, and is drawn once for each", async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 11, 18, 5), toFake: ["Date", "setTimeout", "clearTimeout"] });
  await renderThemed(<ConversationRow conversation={conversationRow("Trip", { timestamp: Date.now() })} />);
  const row = page.getByRole("button").element();
  const before = renderCounts.get("home_row") ?? 0;
  const seen = () => [row.ariaLabel?.split(", ").at(-1), (renderCounts.get("home_row") ?? 0) - before];

  await vi.advanceTimersByTimeAsync(new Date(2026, 2, 12).getTime() - Date.now() - 1);
  expect(seen()).toEqual([expect.stringMatching(/^6:05\sPM$/), 0]);
  await vi.advanceTimersByTimeAsync(1);
  expect(seen()).toEqual(["Yesterday", 1]);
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
  document.documentElement.style.setProperty("--font-scale", "1.65");
  expect(isBeneath()).toBe(true);
  expect(box("A long walk").width).toBeGreaterThan(250);
});
