const WORD_CHARACTER = /[\p{L}\p{N}\p{Co}]/u;
const ONLY_JOINERS = /^[\p{M}\p{Cf}]*$/u;

/** A sigil with its name, as a pattern's source. */
export const TAG = "[#@][\\p{L}\\p{N}\\p{Co}_]+";

/** The text as the database holds it: UTF-8 has no form for half a surrogate pair. */
export function asStored(text: string): string {
  return text.replace(/\p{Surrogate}/gu, "\uFFFD");
}

/** A Japanese keyboard also writes letters and figures as wide as its other characters, this much further on. */
const WIDE = 0xfee0;
const shifted = (text: string, characters: RegExp, by: number) =>
  text.replace(characters, (character) => String.fromCharCode(character.charCodeAt(0) + by));

export const toNarrow = (text: string): string => shifted(text, /[\uFF01-\uFF5E]/g, -WIDE);
export const toWide = (text: string): string => shifted(text, /[!-~]/g, WIDE);

/** Whether the tokenizer would find a word in the text. */
export function hasWordCharacter(text: string): boolean {
  return WORD_CHARACTER.test(text);
}

/** The mark under which a sign or an emoji is indexed; null for a piece of a word or mere joiners. */
export function toSymbolMark(piece: string): string | null {
  if (hasWordCharacter(piece)) return null;
  const mark = piece.replace(/\uFE0E|\uFE0F/g, "");
  return ONLY_JOINERS.test(mark) ? null : mark;
}

/** The mark of a tag with its sigil: without accents, in lower case. */
export function toTagMark(tag: string): string {
  return tag.normalize("NFD").replace(/\p{M}/gu, "").toLowerCase();
}
