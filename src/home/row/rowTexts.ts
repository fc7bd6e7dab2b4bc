/*
 * Builds the texts a row displays and the single label a screen reader gets from them. Links are
 * masked in title and preview, and the time is worded relative to the `now` passed in, so the
 * caller decides when it goes stale.
 */
import { plainTitle } from "@/conversation/shared/titleContent";
import { maskLinks, setApart } from "@/domain";
import { mediaIcon, mediaKindLabel } from "@/message/mediaLabels";
import type { ConversationRowVM } from "@/repositories/client";
import type { StringTable } from "@/strings/table";
import { formatConversationTimestamp } from "./conversationTimestamp";

/**
 * A draft goes before media, and media before plain text; "no messages" is left for a row with
 * neither.
 */
function previewText(
  { preview, previewKind, previewMedia }: ConversationRowVM,
  strings: StringTable,
): string {
  const text = maskLinks(preview ?? "");
  // Trimmed so that an empty draft leaves no space after the colon.
  if (previewKind === "draft") return `${strings.draft}: ${text}`.trimEnd();
  if (!previewMedia) return text || strings.noMessages;
  const { kind, count, name } = previewMedia;
  const media = `${mediaIcon(kind)} ${mediaKindLabel(kind, strings, name)}${count > 1 ? ` (${count})` : ""}`;
  // The text decides whether the media label is isolated: before "שלום hello" it is wrapped in
  // U+2068 and U+2069, before "at the lake" it stays bare.
  return text ? `${setApart(`${media}:`, text)} ${text}` : media;
}

/** A conversation's name for a label or a question. */
export function spokenTitle({ title }: ConversationRowVM, strings: StringTable): string {
  // `||` and not `??`, as a title of blanks trims to an empty string.
  return plainTitle(title?.trim() || strings.untitled);
}

/** What a row says about its conversation; `label` is all of it, for a screen reader. */
export function rowTexts(conversation: ConversationRowVM, strings: StringTable, tag: string, now: number) {
  const title = maskLinks(conversation.title?.trim() ?? "") || strings.untitled;
  const name = plainTitle(title);
  const preview = previewText(conversation, strings);
  const time = formatConversationTimestamp(conversation.timestamp, now, tag);
  const spoken = [
    conversation.pinned && strings.pinned,
    conversation.archived && strings.archived,
    name,
    conversation.duplicated && strings.duplicatedTag,
    preview,
    time,
  ];
  return { title, name, preview, time, label: spoken.filter(Boolean).join(", ") };
}
