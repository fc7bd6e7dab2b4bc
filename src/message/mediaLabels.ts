import { type AssetKind, type MediaSummary, setApart, summarizeAssets } from "@/domain";
import { type CountKey, countText } from "@/strings/counts";
import type { StringKey, StringTable } from "@/strings/table";

const KINDS: Record<AssetKind, { icon: string; one: StringKey; many: CountKey }> = {
  image: { icon: "📸", one: "attachmentImage", many: "photos" },
  gif: { icon: "🎞️", one: "attachmentGif", many: "gifs" },
  video: { icon: "🎥", one: "attachmentVideo", many: "videos" },
  file: { icon: "📄", one: "attachmentFile", many: "files" },
};

const MIXED = {
  any: { icon: "📎", many: "attachments" },
  visual: { icon: KINDS.image.icon, many: "photosAndVideos" },
} as const;

/** Stands between a media head and the text that follows it. */
export const MEDIA_SEPARATOR = " · ";

export function mediaIcon(kind: AssetKind): string {
  return KINDS[kind].icon;
}

/** "Photo", "GIF" or "Video"; a file goes by its name when it has one. */
export function mediaKindLabel(kind: AssetKind, strings: StringTable, name = ""): string {
  return (kind === "file" && name) || strings[KINDS[kind].one];
}

/** Attachments in a few words, such as "📸 3 photos". */
export function mediaHead(summary: MediaSummary, strings: StringTable, icon = true): string {
  const { kind, count, name, mixed } = summary;
  const words = mixed ? MIXED[mixed] : KINDS[kind];
  const head =
    mixed || count > 1 ? countText(strings, words.many, count) : mediaKindLabel(kind, strings, name);
  return icon ? `${words.icon} ${head}` : head;
}

/** The text trimmed, with each run of white space made one space. */
export function onOneLine(text: string | null | undefined): string {
  return (text ?? "").replace(/\s+/g, " ").trim();
}

/** The media head and the caption on one line; either may be missing. */
export function mediaSummary(
  media: MediaSummary | Parameters<typeof summarizeAssets>[0],
  strings: StringTable,
  { caption, icon = true }: { caption?: string | null; icon?: boolean } = {},
): string {
  const summary = media && "count" in media ? media : summarizeAssets(media);
  const head = summary && summary.count > 0 ? mediaHead(summary, strings, icon) : "";
  const text = onOneLine(caption);
  return [head && setApart(head, text), text].filter(Boolean).join(MEDIA_SEPARATOR);
}
