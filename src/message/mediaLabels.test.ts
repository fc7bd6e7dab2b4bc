/*
 * Checks the one-line summary of attachments and caption, for single, repeated, mixed and missing
 * media.
 */
import { expect, test } from "vitest";
import type { AssetKind } from "@/domain";
import { en } from "@/strings/tables/en";
import { mediaSummary } from "./mediaLabels";

test.each<[AssetKind[], Parameters<typeof mediaSummary>[2], string]>([
  [["image"], {}, "📸 Photo"],
  [["image"], { icon: false, caption: " at\n the  lake " }, "Photo · at the lake"],
  [["gif", "gif"], {}, "\u{1F39E}\uFE0F 2 GIFs"],
  [["file"], {}, "📄 Report.pdf"],
  [["image", "video"], {}, "📸 2 photos and videos"],
  [["video", "file"], {}, "📎 2 attachments"],
  [[], { caption: " alone " }, "alone"],
  [[], {}, ""],
])("%j with %j", (kinds, options, expected) => {
  // Every asset gets the same name, but it shows only where a single file stands alone.
  const assets = kinds.map((kind) => ({ kind, displayName: "Report.pdf" }));
  expect(mediaSummary(assets, en, options)).toBe(expected);
});

test("a summary is taken as it is, and a file without a name is a file", () => {
  // An object with a count is used directly as the summary; its empty name falls back to the
  // general word for a file.
  expect(mediaSummary({ kind: "file", count: 1, name: "" }, en)).toBe("📄 File");
});
