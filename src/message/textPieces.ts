import {
  compactLinkLabel,
  extractLinks,
  type TextMark,
  type TextMarkType,
  type TextRange,
  toRuns,
} from "@/domain";
import type { MentionView } from "@/repositories/client";

export interface LinkRange extends TextRange {
  url: string;
}

/** A stretch of a text as it is drawn: `text` is what shows, which for a link or mention may be its label. */
export interface TextPiece {
  start: number;
  text: string;
  types: readonly TextMarkType[];
  link?: { url: string; shortened: boolean };
  mention?: MentionView;
}

const overlap = (a: TextRange, b: TextRange) => a.start < b.end && b.start < a.end;

/** In order and apart: of two that overlap the earlier stays, and of two that begin together the longer. */
function disjoint<Range extends TextRange>(ranges: readonly Range[]): Range[] {
  const kept: Range[] = [];
  for (const range of [...ranges].sort((a, b) => a.start - b.start || b.end - a.end)) {
    if (range.start >= (kept.at(-1)?.end ?? 0)) kept.push(range);
  }
  return kept;
}

/** Every place where the text writes a web address, in order. */
export function linkRanges(text: string): LinkRange[] {
  const ranges: LinkRange[] = [];
  for (const { url, written = url } of extractLinks(text)) {
    for (let at = text.indexOf(written); at >= 0; at = text.indexOf(written, at + written.length)) {
      ranges.push({ start: at, end: at + written.length, url });
    }
  }
  return disjoint(ranges);
}

function stillReadsItsLabel(text: string, { start, end, label }: MentionView): boolean {
  const stretch = text.slice(start, end);
  return stretch !== "" && (stretch === label || stretch === `@${label}`);
}

/** Null for the rest of a link or mention that its first piece has drawn whole. */
function drawnPiece(piece: TextPiece, owner: LinkRange | MentionView): TextPiece | null {
  const first = piece.start === owner.start;
  if (!("url" in owner)) {
    return first ? { ...piece, text: `@${owner.currentLabel ?? owner.label}`, mention: owner } : null;
  }
  const { url } = owner;
  const label = compactLinkLabel(url);
  if (label === url) return { ...piece, link: { url, shortened: false } };
  return first ? { ...piece, text: label, link: { url, shortened: true } } : null;
}

/** Cuts a text wherever its marks, its links or the mentions that it still holds begin or end. */
export function textPieces(
  text: string,
  marks: readonly TextMark[],
  linkify: boolean,
  mentions: readonly MentionView[],
): TextPiece[] {
  const live = disjoint(mentions.filter((mention) => stillReadsItsLabel(text, mention)));
  // A mention draws its whole label, so an address in that label would show twice.
  const links = (linkify ? linkRanges(text) : []).filter((link) => !live.some((at) => overlap(link, at)));
  const owners = disjoint([...links, ...live]);

  const pieces: TextPiece[] = [];
  let start = 0;
  let ownerIndex = 0;
  for (const run of toRuns(text, marks)) {
    const runEnd = start + run.text.length;
    while (start < runEnd) {
      const owner = owners[ownerIndex];
      const inside = owner !== undefined && owner.start <= start;
      const end = Math.min(runEnd, inside ? owner.end : (owner?.start ?? runEnd));
      const plain = { start, text: text.slice(start, end), types: run.types };
      const piece = inside ? drawnPiece(plain, owner) : plain;
      if (piece) pieces.push(piece);
      if (inside && end === owner.end) ownerIndex += 1;
      start = end;
    }
  }
  return pieces;
}
