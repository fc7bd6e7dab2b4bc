/*
 * Turns quotes and whole cells into text: quotes as one marked line to show, cells as one sentence
 * to be heard. Excerpts are flattened first, then a media head is put before them and their marks
 * shifted, or they are handed on as a caption for speech. The cell's label takes its content from
 * the message and asks the layout only about the combined part and the continuation.
 */
import { collapseWithMarks, type MarkedText, type MediaSummary, shiftMarks } from "@/domain";
import type { MessageMarkState } from "@/message/actions";
import { attachmentLabel } from "@/message/attachmentFacts";
import { MEDIA_SEPARATOR, mediaHead, mediaSummary } from "@/message/mediaLabels";
import { formatCombinedFrom, formatMessageTimestamp } from "@/message/wording";
import type { Asset, RelationSummary } from "@/repositories/client";
import type { AppLanguage } from "@/strings/language";
import type { StringTable } from "@/strings/table";
import type { CellPieceProps } from "./cellLayout";

/** The quoted text on one line; null when the original is unavailable. */
export function quotedExcerpt({ targetAvailable, targetExcerpt, targetMarks = [] }: RelationSummary) {
  // An empty excerpt is not null: it belongs to an original that is available but has no words,
  // and callers must keep the two apart.
  return targetAvailable && targetExcerpt !== null ? collapseWithMarks(targetExcerpt, targetMarks) : null;
}

/** The excerpt behind the head of its message's media, its marks moved along. */
export function quoteWithMedia(
  excerpt: MarkedText | null,
  media: MediaSummary | null | undefined,
  strings: StringTable,
): MarkedText | null {
  if (!excerpt || !media) return excerpt;
  const head = mediaHead(media, strings);
  // Without words the head stands alone, with no separator left hanging after it.
  if (excerpt.text === "") return { text: head, marks: [] };
  const lead = head + MEDIA_SEPARATOR;
  return { text: lead + excerpt.text, marks: shiftMarks(excerpt.marks, lead.length) };
}

/** The captions of a message's attachments, in their order. */
export const captionsOf = (assets: readonly Asset[] = []): string[] =>
  assets.flatMap(({ caption }) => caption?.trim() || []);

function spokenQuote(relation: RelationSummary, strings: StringTable): string {
  const excerpt = quotedExcerpt(relation);
  // This tests the object, not its text, so a quoted photo without words is still read by its
  // media.
  if (!excerpt) return strings.originalUnavailableInSentence;
  return mediaSummary(relation.targetMedia, strings, { caption: excerpt.text, icon: false });
}

/** All that a bubble shows, in one sentence for a screen reader. */
export function cellLabel(
  { cell, layout }: CellPieceProps,
  marks: MessageMarkState | undefined,
  { strings, tag }: Pick<AppLanguage, "strings" | "tag">,
  now: number,
): string {
  const { text, assets, merge, relation, editedAt, createdAt } = cell.message;
  // False unless there is exactly one attachment. That one is read by its own label, caption
  // included ("Photo: The stamp"); several are read as a summary followed by their captions.
  const lone = assets?.length === 1 && assets[0];
  const attachments = lone
    ? [attachmentLabel(lone, strings)]
    : [mediaSummary(assets, strings, { icon: false }), ...captionsOf(assets)];
  // The pieces are joined without a separator, so each one brings its own punctuation and trailing
  // space, and absent ones drop out as falsy. An edited favorite ends in "Favorite, Edited, 9:05
  // AM". The reply is taken from `relation`, not from `layout.replyQuote`, so it is read even
  // where its quote is hidden.
  return [
    cell.accessibilityPrefix,
    layout.partOf && `${strings.partOfCombinedPrefix} `,
    merge && `${formatCombinedFrom(merge.sourceCount, strings)}. `,
    relation && `${strings.replyTo}: ${spokenQuote(relation, strings)}. `,
    layout.continuation && `${strings.continuedFrom}: ${spokenQuote(layout.continuation, strings)}. `,
    `${[...attachments, text].filter(Boolean).join(". ") || strings.emptyMessage} `,
    marks?.favorite && `${strings.favoriteMark}, `,
    marks?.pin && `${strings.pinMark}, `,
    editedAt !== null && `${strings.edited}, `,
    formatMessageTimestamp(createdAt, now, tag),
  ]
    .filter(Boolean)
    .join("");
}
