import { splitGraphemes } from "@/domain";
import { asStored, TAG, toSymbolMark, toTagMark } from "./characters";

export const MAX_MARKS_PER_DOCUMENT = 128;

/** Every mark that begins with `t` lies between `t` and `t + MARK_PREFIX_END`. */
export const MARK_PREFIX_END = "\u{10FFFF}";

const MAX_VERDICTS = 4096;

/** Starts at a sign that is no joiner and goes on until the next word or white space. */
const SYMBOL_RUN = /[^\p{L}\p{N}\p{Co}\s\p{M}\p{Cf}][^\p{L}\p{N}\p{Co}\s]*/gu;
const FORMS_CLUSTERS = /[\p{M}\p{Cf}\p{Regional_Indicator}\p{Emoji_Modifier}]/u;
const TAGS = new RegExp(`(?<![\\p{L}\\p{N}\\p{Co}_])${TAG}`, "gu");

const verdicts = new Map<string, string | null>();

function markOf(piece: string): string | null {
  let mark = verdicts.get(piece);
  if (mark === undefined) {
    mark = toSymbolMark(piece);
    if (verdicts.size >= MAX_VERDICTS) verdicts.clear();
    verdicts.set(piece, mark);
  }
  return mark;
}

function* marksOf(text: string): Generator<string | null> {
  for (const run of text.match(SYMBOL_RUN) ?? []) {
    // Segmenting is slow, and most runs are plain punctuation.
    for (const piece of FORMS_CLUSTERS.test(run) ? splitGraphemes(run) : run) yield markOf(piece);
  }
  if (text.includes("#") || text.includes("@")) yield* (text.match(TAGS) ?? []).map(toTagMark);
}

/** What the tokenizer can't find in a text: its distinct signs and emoji, then its tags. */
export function documentMarks(text: string | null): string[] {
  const marks = new Set<string>();
  for (const mark of marksOf(asStored(text ?? ""))) {
    if (mark !== null) marks.add(mark);
    if (marks.size === MAX_MARKS_PER_DOCUMENT) break;
  }
  return [...marks];
}
