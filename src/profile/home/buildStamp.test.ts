/*
 * Checks the stamp of embedded builds, of a service that tells nothing, and of updates with and
 * without a time of creation.
 */
import { expect, test, vi } from "vitest";
import { fakeModules } from "@/platform/fakes/modules";
import { buildStamp } from "./buildStamp";

vi.mock("@/platform/modules", () => import("@/platform/fakes/modules"));

const update = { channel: "testers", embedded: false, updateId: "1a2b3c4d-5e6f" };

// `Date.UTC` counts months from 0, so its 11 is the 12 in the stamp.
test.each([
  [{ channel: "production", embedded: true }, "production · embedded"],
  [{}, "– · embedded"],
  [{ ...update, createdAt: Date.UTC(2026, 11, 17, 16, 56) }, "testers · 1a2b3c4d · 12-17 16:56Z"],
  [{ ...update, createdAt: null }, "testers · 1a2b3c4d · ?Z"],
])("%o is stamped %s", (service, stamp) => {
  fakeModules.set("updates", service);
  expect(buildStamp()).toBe(stamp);
});
