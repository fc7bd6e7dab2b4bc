/*
 * Turns a marked message into the text for a chip or for the banner, with a fixed string where its
 * media and caption yield none, and cuts it to length.
 */
import { mediaSummary } from "@/message/mediaLabels";
import type { MarkedMessage } from "@/repositories/client";
import type { StringTable } from "@/strings/table";

const CHIP_LIMIT = 28;
const BANNER_LIMIT = 400;

type Entry = Pick<MarkedMessage, "text" | "media">;

function entryLine({ text, media }: Entry, strings: StringTable): string {
  return mediaSummary(media, strings, { caption: text }) || strings.emptyMessage;
}

/** At most so many units, and never half a character. */
export function cutTo(text: string, length: number): string {
  // With the `u` flag the pattern matches only a lone surrogate, so a whole emoji at the end
  // stays.
  return text.slice(0, length).replace(/\p{Surrogate}$/u, "");
}

export function pinChipText(entry: Entry, strings: StringTable): string {
  const line = entryLine(entry, strings);
  // The ellipsis takes the last place: a line of 28 units stays whole, one of 29 keeps at most 27
  // and gets `…`.
  return line.length > CHIP_LIMIT ? `${cutTo(line, CHIP_LIMIT - 1).trimEnd()}…` : line;
}

export function bannerText(entry: Entry, strings: StringTable): string {
  return cutTo(entryLine(entry, strings), BANNER_LIMIT);
}
