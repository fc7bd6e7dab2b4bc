/*
 * Checks when a formatter is shared and when it is made anew, with a faked app state.
 */
import { expect, test, vi } from "vitest";
import { fakeAppState } from "@/platform/fakes/appState";
import { dateTimeFormat } from "./dateTimeFormat";

vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));

test("shares a formatter for a tag and options until the app becomes active again", () => {
  const first = dateTimeFormat("de", { month: "long" });
  // The middle of the month is March in every time zone.
  expect(first.format(Date.UTC(2026, 2, 15))).toBe("März");
  expect(dateTimeFormat("en", { month: "long" })).not.toBe(first);
  expect(dateTimeFormat("de", { month: "short" })).not.toBe(first);

  fakeAppState.set("background");
  // Going to the background clears nothing; only the return to "active" does.
  expect(dateTimeFormat("de", { month: "long" })).toBe(first);
  fakeAppState.set("active");
  expect(dateTimeFormat("de", { month: "long" })).not.toBe(first);
});
