/*
 * Checks that `applyBackground` stores the background and the veil together or not at all. The
 * photo is varied case by case, with a mocked plan and a fake key-value store.
 */
import { expect, it, vi } from "vitest";
import { createDomainEventBus } from "@/domain";
import { applyBackground } from "./useBackgroundChoice";
import { readVeil } from "./veil";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
// Stands in for the file check: the key "gone" has no file, and other keys resolve to one fixed
// address.
vi.mock("@/media/files/assetFiles", () => ({
  checkedAssetUri: async ({ storageKey }: { storageKey: string }) =>
    storageKey === "gone" ? null : "file:///a",
}));

it.each([
  ["a photo", {}, true],
  ["a photo without its file", { storageKey: "gone" }, false],
  ["a photo that the browser can't read", { width: null, height: null }, false],
  ["a photo too large to draw", { width: 9000, height: 9000 }, false],
])("stores background and veil, or neither, for %s", async (conversationId, changed, stored) => {
  const plan = { setBackground: vi.fn(async () => {}) };
  const events = createDomainEventBus();
  const photo = { id: "a", storageKey: "there", width: 40, height: 30, ...changed };
  expect(await applyBackground({ plan, events }, conversationId, photo, 0.9)).toBe(
    stored ? "file:///a" : null,
  );
  expect(plan.setBackground.mock.calls).toEqual(stored ? [[conversationId, "a"]] : []);
  // 0.55 is what `readVeil` gives when nothing was stored. The case's title doubles as the
  // conversation's id, so a veil stored by one case can't show up in another.
  expect(readVeil(conversationId)).toBe(stored ? 0.9 : 0.55);
});
