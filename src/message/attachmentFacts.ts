import type { Asset } from "@/repositories/client";
import type { StringTable } from "@/strings/table";
import { mediaKindLabel, onOneLine } from "./mediaLabels";

/** The width of a message's block of media. */
export const SINGLE_MAX = 240;
/** How far a chip over media stands from the tile's edges. */
export const MEDIA_CHIP_INSET = 8;

const KILOBYTE = 1024;
const MEGABYTE = 1024 * KILOBYTE;

type Dimensions = Pick<Asset, "width" | "height">;

/** The size of a lone tile. With `fill` it takes the whole width, also for an upright picture. */
export function singleTileSize(asset: Dimensions, width = SINGLE_MAX, fill = false) {
  const ratio = asset.width && asset.height ? Math.min(Math.max(asset.width / asset.height, 0.6), 1.6) : 1;
  if (fill) return { width, height: Math.round(Math.min(width / ratio, width * 1.25)) };
  if (ratio >= 1) return { width, height: Math.round(width / ratio) };
  return { width: Math.round(width * ratio), height: width };
}

/** Null when all the attachments are files. */
export function mediaBlockWidth(
  assets: readonly (Dimensions & Pick<Asset, "kind">)[],
  fill: boolean,
): number | null {
  const [first, second] = assets.filter((asset) => asset.kind !== "file");
  if (!first) return null;
  return second ? SINGLE_MAX : singleTileSize(first, SINGLE_MAX, fill).width;
}

type Labelled = Pick<Asset, "id" | "kind" | "displayName"> & { caption?: string | null };

/**
 * What a screen reader calls one attachment: "Photo: The caption", "File: Report.pdf", or "Photo", which is
 * "Photo 3 of 10" where it stands among others.
 */
export function attachmentLabel(
  { id, kind, displayName, caption }: Labelled,
  strings: StringTable,
  among: readonly Pick<Asset, "id" | "kind">[] = [],
): string {
  const label = mediaKindLabel(kind, strings);
  const name = kind === "file" ? displayName : onOneLine(caption);
  if (name) return `${label}: ${name}`;
  const alike = among.filter((other) => other.kind === kind);
  const place = alike.findIndex((other) => other.id === id) + 1;
  return alike.length > 1 && place > 0 ? `${label} ${place} ${strings.of} ${alike.length}` : label;
}

/** Its figure and its unit stay on one line. */
export function formatSize(bytes: number): string {
  if (bytes < MEGABYTE) return `${Math.max(1, Math.round(bytes / KILOBYTE))}\u00a0KB`;
  return `${(bytes / MEGABYTE).toFixed(1)}\u00a0MB`;
}

/** Minutes and seconds; an hour is "60:00". */
export function formatDuration(milliseconds: number): string {
  const seconds = Math.round(milliseconds / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}
