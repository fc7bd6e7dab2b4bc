/*
 * Turns a row into words: a label for its selection checkbox, and the texts of a continuation card
 * together with one spoken label for the whole. Drawn and spoken forms come from the same values,
 * but the spoken one asks for no icons and describes the root even where the card may show just a
 * thumbnail.
 */
import { mediaSummary } from "@/message/mediaLabels";
import { formatMessageTimestamp } from "@/message/wording";
import { countText } from "@/strings/counts";
import type { AppLanguage } from "@/strings/language";
import type { StringTable } from "@/strings/table";
import type { TimelineRow } from "../data/timelineRow";

/** The row's text as it is read out, with its attachments in words. */
function spokenText({ text, assets }: TimelineRow, strings: StringTable): string {
  return assets?.length
    ? mediaSummary(assets, strings, { caption: text, icon: false })
    : text || strings.emptyMessage;
}

export function selectionLabel(row: TimelineRow, strings: StringTable): string {
  const text = spokenText(row, strings);
  return row.kind === "continue-card" ? `${strings.continuedThought}. ${strings.latest}: ${text}` : text;
}

/** Everything that a continuation card says. An empty text isn't drawn. */
export function continueCardWords(
  row: TimelineRow,
  { strings, tag }: Pick<AppLanguage, "strings" | "tag">,
  now: number,
) {
  const card = row.continueCard;
  const describeRoot = (icon: boolean) =>
    card?.rootAvailable
      ? mediaSummary(card.rootMedia, strings, { caption: card.rootExcerpt, icon }) || strings.emptyMessage
      : strings.originalUnavailable;
  const media = card?.rootAvailable ? card.rootMedia : undefined;
  // With a thumbnail, `root` is the bare excerpt and may be empty; without one, the root's media
  // is put into words.
  const thumb = media?.thumbKey ? { storageKey: media.thumbKey, count: media.count } : null;
  // A row without card data counts as 1 message, and its original as unavailable.
  const count = countText(strings, "messages", card?.availableStepCount ?? 1);
  const time = formatMessageTimestamp(row.createdAt, now, tag);
  const footer = row.editedAt === null ? time : `${strings.edited}, ${time}`;
  // `latest` stays empty for attachments without text, because the card shows them in its grid;
  // with neither, it says that the message is empty.
  return {
    count,
    thumb,
    root: thumb ? (card?.rootExcerpt ?? "") : describeRoot(true),
    latest: row.assets?.length ? row.text : row.text || strings.emptyMessage,
    footer,
    label: [
      strings.continuedThought,
      count,
      `${strings.original}: ${describeRoot(false)}`,
      `${strings.latest}: ${spokenText(row, strings)}`,
      footer,
    ].join(". "),
  };
}
