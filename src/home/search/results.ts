/*
 * Turns search hits into icons and words, for the rows on screen and for screen readers. Media is
 * looked at before the entity type, so a hit with media gets the icon and the sentence of its
 * media. All wording comes from the string table that is passed in. Rows of the home list can be
 * made into hits here too, so that opening them takes the same path as opening a hit.
 */
import type { ControlIconName } from "@/design/icons/NativeControlIcon";
import type { AssetKind } from "@/domain";
import { mediaSummary } from "@/message/mediaLabels";
import { plainSnippet } from "@/message/snippet";
import type { ConversationRowVM, SearchResult } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { stringsForLanguageTag } from "@/strings/language";
import type { StringTable } from "@/strings/table";
import { formatConversationTimestamp } from "../row/conversationTimestamp";

/**
 * The filter chips read these names as well, so a changed icon changes in both places.
 */
export const HIT_ICONS = {
  conversation_title: "folder",
  message_text: "caption",
  draft_text: "rename",
} as const;

export function searchResultIcon({ entityType, media }: SearchResult): ControlIconName {
  if (media) return media.kind === "video" ? "play" : "photos";
  return HIT_ICONS[entityType];
}

export function kindWord(kind: AssetKind, strings: StringTable): string {
  if (kind === "video") return strings.attachmentVideo;
  return kind === "gif" ? strings.attachmentGif : strings.attachmentImage;
}

/** Stands in the place of a message's text where it has none. */
export function wordsForNoText(
  { attachments }: SearchResult,
  strings: StringTable,
  options?: { icon: boolean },
): string {
  // An empty summary counts as none, hence `||` and not `??`.
  return mediaSummary(attachments, strings, options) || strings.emptyMessage;
}

/** What a screen reader says of a list of hits. `more` tells that the search has found others besides. */
export function describeCount(count: number, more: boolean, strings: StringTable): string {
  // The plus goes behind the first run of digits, wherever the language puts it: "30 results"
  // becomes "30+ results".
  const text = countText(strings, "results", count);
  return more ? text.replace(/\d+/, "$&+") : text;
}

/** The sentence that a screen reader speaks for a hit. */
export function describeSearchResult(
  result: SearchResult,
  now: number,
  strings = stringsForLanguageTag("en"),
  tag = "en",
): string {
  const archived = result.conversationArchived ? `, ${strings.archived.toLocaleLowerCase(tag)}` : "";
  // A title of nothing but spaces counts as missing: " " is spoken as "Untitled".
  const place = `${result.conversationTitle?.trim() || strings.untitled}${archived}`;
  const time = formatConversationTimestamp(result.timestamp, now, tag);
  const snippet = plainSnippet(result.snippet);
  if (result.media) {
    // Empty parts are dropped before joining, so a video without a snippet gives "Video" with no
    // comma left over.
    const content = [kindWord(result.media.kind, strings), snippet].filter(Boolean).join(", ");
    return `${strings.searchMediaResult} ${place}: ${content}, ${time}`;
  }
  if (result.entityType === "conversation_title")
    return `${strings.conversationResultPrefix} ${place}, ${time}`;
  const words = snippet || wordsForNoText(result, strings, { icon: false });
  return `${result.entityType === "draft_text" ? strings.draftIn : strings.messageIn} ${place}: ${words}, ${time}`;
}

/** A row of the home as a hit on its title, for what the index doesn't answer. */
export function titleHitOf(
  { id, title, archived, timestamp }: ConversationRowVM,
  documentId: string,
  snippet: string,
): SearchResult {
  // No message is named, so the hit stands for the conversation itself. A blank title becomes
  // null; any other is kept untrimmed.
  return {
    documentId,
    entityType: "conversation_title",
    conversationId: id,
    conversationTitle: title?.trim() ? title : null,
    conversationArchived: archived,
    messageId: null,
    collapsedIntoMessageId: null,
    snippet,
    timestamp,
    updatedAt: timestamp,
    cursor: { rank: 0, updatedAt: timestamp, documentId },
  };
}
