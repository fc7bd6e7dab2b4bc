import { MAX_MESSAGE_LENGTH } from "@/domain";
import type { PostedShare } from "@/platform/storage/postedShare";
import { mediaMimeType } from "../import/mediaValidation";

export interface SharedFile {
  content: Blob;
  name: string;
  kind: "image" | "video" | "file";
}

export interface ClassifiedShare {
  text: string;
  files: SharedFile[];
  /** How many items can't be used. */
  dropped: number;
}

export interface ShareSummary {
  text: string;
  /** Photos and videos. */
  photoCount: number;
  fileCount: number;
  unusable: number;
}

function sharedFileOf(content: File): SharedFile {
  // Some senders name no type; then the ending decides.
  const type = mediaMimeType(encodeURIComponent(content.name), content.type) ?? content.type;
  const kind = (["image", "video"] as const).find((media) => type.startsWith(`${media}/`)) ?? "file";
  return { content, name: content.name.trim() || "Shared file", kind };
}

/** Sorts a share into text for the draft and files for the tray. Audio is refused. */
export function classifyShared({ title, text, url, files, refused }: PostedShare): ClassifiedShare {
  // Many apps repeat the title at the start of the text.
  const lines = [text.includes(title.trim()) ? "" : title, text, url]
    .map((line) => line.trim())
    .filter(Boolean);
  const usable = files.filter(({ type }) => !type.startsWith("audio/"));
  return {
    text: lines.filter((line, index) => line !== lines[index - 1]).join("\n"),
    files: usable.map(sharedFileOf),
    dropped: refused + files.length - usable.length,
  };
}

export function summarizeShare({ text, files, dropped }: ClassifiedShare): ShareSummary {
  const fileCount = files.filter(({ kind }) => kind === "file").length;
  return { text, photoCount: files.length - fileCount, fileCount, unusable: dropped };
}

/** The draft with the shared text on a new line. The draft stays whole; what doesn't fit after it is `cut`. */
export function mergeDraftText(draft: string, shared: string): { text: string; cut: boolean } {
  const start = draft.trim() ? `${draft.trimEnd()}\n` : "";
  const room = Math.max(0, MAX_MESSAGE_LENGTH - start.length);
  const cut = shared.length > room;
  const added = cut ? shared.slice(0, room).replace(/[\ud800-\udbff]$/, "") : shared;
  return { text: added ? start + added : draft, cut };
}
