import { hasLetterOrNumber } from "./text";
import { resolveInlineSyntax } from "./typedSyntax";

const segmenter = typeof Intl.Segmenter === "function" ? new Intl.Segmenter() : null;

const EXTENDER = /[\p{M}\u{E0020}-\u{E007F}]|\p{Emoji_Modifier}|\p{Join_Control}/u;
const PICTOGRAPHIC = /\p{Extended_Pictographic}/u;
const REGIONAL_INDICATOR = /\p{Regional_Indicator}/gu;
const JAMO = /[\u1100-\u11FF\uD7B0-\uD7FF]/;
const JAMO_AFTER_THE_FIRST = /[\u1160-\u11FF\uD7B0-\uD7FF]/;

function joins(cluster: string, point: string): boolean {
  const last = cluster.slice(-1);
  return (
    (last === "\r" && point === "\n") ||
    EXTENDER.test(point) ||
    (last === "\u200D" && PICTOGRAPHIC.test(point) && PICTOGRAPHIC.test(cluster)) ||
    (point.match(REGIONAL_INDICATOR) !== null && cluster.match(REGIONAL_INDICATOR)?.length === 1) ||
    (JAMO.test(last) && JAMO_AFTER_THE_FIRST.test(point))
  );
}

/** The main rules of grapheme clusters, for a browser without a segmenter. */
export function splitGraphemesFallback(text: string): string[] {
  const clusters: string[] = [];
  for (const point of text) {
    const cluster = clusters.at(-1);
    if (cluster && joins(cluster, point)) clusters[clusters.length - 1] = cluster + point;
    else clusters.push(point);
  }
  return clusters;
}

/** The characters as a reader sees them. They join back to the text. */
export function splitGraphemes(text: string): string[] {
  return segmenter
    ? Array.from(segmenter.segment(text), ({ segment }) => segment)
    : splitGraphemesFallback(text);
}

const FIRST_GRAPHEME_MAX = 64;

/** The first character as a reader sees it, or the empty text. */
export function firstGrapheme(text: string): string {
  const head = text.slice(0, FIRST_GRAPHEME_MAX);
  return (segmenter ? segmenter.segment(head).containing(0)?.segment : splitGraphemesFallback(head)[0]) ?? "";
}

/** What a conversation's avatar shows: the title's leading symbol, or the initials of two words. */
export function conversationInitials(title: string | null, defaultLetter = "O"): string {
  const text = resolveInlineSyntax(title ?? "").text.trim();
  const first = firstGrapheme(text);
  if (!hasLetterOrNumber(first)) return first || defaultLetter;
  const initials: string[] = [];
  for (const word of text.split(/\s+/)) {
    const initial = firstGrapheme(word);
    if (hasLetterOrNumber(initial)) initials.push(initial.toLocaleUpperCase());
    if (initials.length === 2) break;
  }
  return initials.join("");
}
