export const ASSET_KINDS = ["image", "gif", "video", "file"] as const;
export type AssetKind = (typeof ASSET_KINDS)[number];

/** A storage key names files that are read and deleted, so it may hold nothing that a path understands. */
export function isStorageKey(value: unknown): value is string {
  return typeof value === "string" && /^[A-Za-z0-9-]{1,64}$/.test(value);
}

/** What a one-line label needs to know of a message's attachments. Kind and name are the first one's. */
export interface MediaSummary {
  kind: AssetKind;
  count: number;
  name: string;
  /** Present only when the kinds differ: "any" when a file is among them. */
  mixed?: "any" | "visual";
}

/** Null for a message without attachments. */
export function summarizeAssets(
  assets?: readonly { kind: AssetKind; displayName: string }[] | null,
): MediaSummary | null {
  const first = assets?.[0];
  if (!first) return null;
  const summary = { kind: first.kind, count: assets.length, name: first.displayName };
  const kinds = new Set(assets.map((asset) => asset.kind));
  return kinds.size === 1 ? summary : { ...summary, mixed: kinds.has("file") ? "any" : "visual" };
}
