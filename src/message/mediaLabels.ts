import { type AssetKind, type MediaSummary, summarizeAssets } from "@/domain";
import { type CountKey, countText } from "@/strings/counts";
import type { StringKey, StringTable } from "@/strings/table";

interface SeveralWords {
  icon: string;
  many: CountKey;
  /** The one plural that followed every count when older combined texts were written. */
  formerMany: StringKey;
}

const KINDS: Record<AssetKind, SeveralWords & { one: StringKey }> = {
  image: { icon: "📸", one: "attachmentImage", many: "photos", formerMany: "mediaPhotos" },
  gif: { icon: "🎞️", one: "attachmentGif", many: "gifs", formerMany: "mediaGifs" },
  video: { icon: "🎥", one: "attachmentVideo", many: "videos", formerMany: "mediaVideos" },
  file: { icon: "📄", one: "attachmentFile", many: "files", formerMany: "mediaFiles" },
};

const MIXED: Record<NonNullable<MediaSummary["mixed"]>, SeveralWords> = {
  any: { icon: "📎", many: "attachments", formerMany: "mediaAttachments" },
  visual: { icon: KINDS.image.icon, many: "photosAndVideos", formerMany: "mediaPhotosAndVideos" },
};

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

/** The head of several attachments as older combined texts hold it, such as "📄 5 файла". */
export function formerMediaHead({ kind, count, mixed }: MediaSummary, strings: StringTable): string {
  const words = mixed ? MIXED[mixed] : KINDS[kind];
  return `${words.icon} ${count} ${strings[words.formerMany]}`;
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
  return [head, onOneLine(caption)].filter(Boolean).join(MEDIA_SEPARATOR);
}
