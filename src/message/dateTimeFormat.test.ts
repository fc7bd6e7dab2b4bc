import { expect, test, vi } from "vitest";
import { appStateStandIn } from "@/platform/standIns/appState";
import { dateTimeFormat } from "./dateTimeFormat";

vi.mock("@/platform/appState", () => import("@/platform/standIns/appState"));

test("shares a formatter for a tag and options until the app becomes active again", () => {
  const first = dateTimeFormat("de", { month: "long" });
  expect(first.format(Date.UTC(2026, 2, 15))).toBe("März");
  expect(dateTimeFormat("en", { month: "long" })).not.toBe(first);
  expect(dateTimeFormat("de", { month: "short" })).not.toBe(first);

  appStateStandIn.set("background");
  expect(dateTimeFormat("de", { month: "long" })).toBe(first);
  appStateStandIn.set("active");
  expect(dateTimeFormat("de", { month: "long" })).not.toBe(first);
});
