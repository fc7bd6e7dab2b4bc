/*
 * Plays three page starts over one fake key-value store and checks that a note about unfinished
 * copying reaches the very next page and no later one.
 */
import { expect, it, vi } from "vitest";
import { storedValues } from "@/platform/fakes/keyValue";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

/** As a page that starts now has it. */
async function startPage() {
  // The module reads the stored note once, while it is evaluated. Without the reset, the import
  // would hand back the first page's variables.
  vi.resetModules();
  return import("./copyingNote");
}

it("tells the next page, and only that, what was being copied when the last one ended", async () => {
  const killed = await startPage();
  killed.noteCopying(["media", "documents", "media"]);
  killed.noteCopying(["media"]);
  const next = await startPage();
  next.noteCopying(["documents"]);
  expect(next.takeCutOff()).toEqual(["media"]);
  next.noteCopying([]);
  expect([(await startPage()).takeCutOff(), [...storedValues]]).toEqual([[], []]);
});
