/*
 * Builds an asset record from an id, which also becomes its display name and storage key.
 */
import type { Asset } from "@/repositories/client";

/** An attachment whose file doesn't exist. */
export function testAsset(id: string, kind: Asset["kind"] = "image"): Asset {
  const size = { width: 4, height: 3, sizeBytes: 100, durationMs: null };
  return { id, kind, mimeType: "image/png", displayName: id, storageKey: id, createdAt: 0, ...size };
}
