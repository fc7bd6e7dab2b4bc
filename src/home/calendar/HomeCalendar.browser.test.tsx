/*
 * Renders the calendar in a browser over a source without any activity, opens today, and checks
 * that the sentence for an empty day is not cut off at two widths and four type sizes.
 */
import { expect, onTestFinished, test } from "vitest";
import { page } from "vitest/browser";
import { setAppLanguage } from "@/strings/language";
import { renderThemed } from "@/testing/render";
import type { CalendarSource } from "./calendar";
import { HomeCalendar } from "./HomeCalendar";

/**
 * Zero counts give no day a dot, and a summary without conversations makes openDay end with
 * `empty` set to that day.
 */
const emptyNotebook: CalendarSource = {
  getActivityDays: async (ranges) => ranges.map(() => ({ created: 0, edited: 0 })) as never,
  getActivityDaySummary: async () => ({ conversations: [] }) as never,
};
const ignore = () => {};

test("the answer for an empty day is whole in any type size, beside the longest buttons", async () => {
  // Registered before the language changes, so a failing assertion can't leave Russian set for
  // later tests.
  onTestFinished(() => setAppLanguage("system"));
  setAppLanguage("ru");
  await renderThemed(
    <HomeCalendar repository={emptyNotebook} onOpenDay={ignore} onDone={ignore} onHeightChange={ignore} />,
  );
  await page.getByTestId("home-calendar-today").click();
  const text = page.getByText(/В этот день сообщений нет/);
  await expect.element(text).toBeVisible();
  const answer = text.element();
  for (const width of [320, 390]) {
    await page.viewport(width, 844);
    for (const scale of [1, 1.3, 1.65, 2]) {
      document.documentElement.style.setProperty("--font-scale", `${scale}`);
      // Text that overflows its box makes scrollHeight exceed clientHeight.
      expect(answer.scrollHeight, `${width} px, ${scale}`).toBeLessThanOrEqual(answer.clientHeight);
    }
  }
});
