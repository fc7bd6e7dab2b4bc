/*
 * Renders both activity views in a browser at fixed widths, because their layout follows from
 * measured size. They share one window of 368 days that ends on a Wednesday.
 */
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { renderThemed } from "@/testing/render";
import { ActivityHeatmap } from "./ActivityHeatmap";
import { ActivityMiniBoard } from "./ActivityMiniBoard";
import { activityWindowDays } from "./activityRules";

const today = { year: 2026, month: 0, day: 7 };
const days = activityWindowDays(today);
/**
 * Aligned to the end of the window; earlier days read a negative index and get 0. With today's 2
 * edits the last totals are 1, 2, 0, 3, 4, 5, 0, 3: a sum of 18, six active days and a longest
 * streak of 3.
 */
const written = [1, 2, 0, 3, 4, 5, 0, 1];
const counts = days.map((_, index) => ({
  created: written[index - days.length + written.length] ?? 0,
  edited: index === days.length - 1 ? 2 : 0,
}));

test.each([
  [20, 4],
  [200, 17],
  [900, 53],
])("a board %i wide shows %i weeks", async (width, weeks) => {
  await renderThemed(
    <div style={{ width }}>
      <ActivityMiniBoard days={days} counts={counts} />
    </div>,
  );
  // Empty places count as children too, so the number is a multiple of seven even though today is
  // a Wednesday.
  expect(page.getByTestId("activity-mini-grid").element().childElementCount).toBe(weeks * 7);
  for (const name of ["Longest streak: 3", "Active days: 6", "Last 12 months: 18"]) {
    await expect.element(page.getByRole("img", { name })).toBeInTheDocument();
  }
});

test("the heatmap starts at the newest week, says what each day holds, and lets one be chosen", async () => {
  const onSelect = vi.fn();
  await renderThemed(
    <div style={{ width: 380 }}>
      <ActivityHeatmap {...{ days, counts, today, onSelect }} selected={null} />
    </div>,
  );
  const cell = page.getByRole("button", { name: "Wednesday, January 7, 2026, Today, 1 message, 2 edited" });
  await expect.element(cell).toBeInViewport();
  await expect.element(cell).toHaveStyle({ width: "23px" });
  // The end of the pattern makes sure that no counts follow.
  await expect.element(page.getByTestId("activity-day-2026-1-6")).toHaveAccessibleName(/2026, no activity$/);
  await cell.click();
  expect(onSelect.mock.calls).toEqual([[today]]);
});
