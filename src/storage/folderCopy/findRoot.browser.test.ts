/*
 * Lays out copies in a real directory of the browser's private file system and checks which folder
 * resolveRoot settles on, as a path relative to the picked one.
 */
import { expect, onTestFinished, test } from "vitest";
import { createDeviceFolderAdapter } from "./adapters/deviceFolder";
import { resolveRoot } from "./findRoot";

/** The manifest of a copy without a message. */
const BLANK = '{"version":2,"counts":{"messages":0},"conversationFiles":[],"attachments":[]}';

/**
 * The search goes down to MAX_ROOT_DEPTH, and a miss answers null instead of making a folder.
 */
const BELOW = { search: true, create: false };

test.each<[string, string[], object, string | null]>([
  ["the copy around which it was unpacked", ["Orvelline/Orvelline"], BELOW, "Orvelline/Orvelline"],
  [
    "the newest of dated copies",
    ["In/Orvelline 2026-01", "In/Orvelline 2026-02"],
    BELOW,
    "In/Orvelline 2026-02",
  ],
  ["the nearest copy", ["A/Orvelline", "B"], BELOW, "B"],
  ["a copy with messages within one without", ["Blank", "Blank/Orvelline"], BELOW, "Blank/Orvelline"],
  ["a copy without a message that is alone", ["Blank"], BELOW, "Blank"],
  ["no copy that is hidden or lies too deep", [".git/Orvelline", "A/B/C"], BELOW, null],
  ["its own place beside a copy further down", ["A/B"], { search: false, create: true }, "Orvelline"],
])("a folder answers %s", async (_what, copies, how, expected) => {
  const disk = await navigator.storage.getDirectory();
  const picked = await disk.getDirectoryHandle("picked", { create: true });
  onTestFinished(() => disk.removeEntry("picked", { recursive: true }));
  const folder = createDeviceFolderAdapter(picked);
  // No manifest goes with it, so the message count is undefined rather than 0, and findCopy takes
  // the copy at once as one with messages.
  for (const copy of copies) await folder.writeText(`${copy}/.orvelline/state.json`, "{}");
  if (copies.includes("Blank")) await folder.writeText("Blank/.orvelline/manifest.json", BLANK);
  const root = await resolveRoot(picked, { search: false, create: false, ...how });
  // Null stays null here, while the picked folder itself would give an empty path.
  expect(root && (await picked.resolve(root))?.join("/")).toBe(expected);
});
