// In scripts that put no spaces between words, SQLite's tokenizer takes a whole clause for one word. Texts
// with such characters are therefore indexed a second time, with a token for each character; a word is then
// a phrase of them.
import { hasWordCharacter } from "./characters";

const SCRIPTS = ["Han", "Hiragana", "Katakana", "Thai", "Lao", "Khmer", "Myanmar"];
/** Length and voicing signs that Unicode counts to no script. */
const SHARED_SIGNS = String.raw`\u3006\u30FC\uFF70\uFF9E\uFF9F\u3099\u309A`;
const CHARACTER = String.raw`(?=[\p{L}\p{M}\p{N}])[${SCRIPTS.map((name) => `\\p{sc=${name}}`).join("")}${SHARED_SIGNS}]`;

/** One such character, with the unseen ones after it: glyph variants and break hints part no word. */
export const UNSPACED = String.raw`(${CHARACTER})[\p{Cf}\p{Variation_Selector}]*`;

const ANY_UNSPACED = new RegExp(UNSPACED, "u");
const EACH_UNSPACED = new RegExp(UNSPACED, "gu");

/** Private-use, so that no typed word begins like one of our tokens. Alone it stands for a gap. */
const TOKEN_LEAD = "\uE002";

export const hasUnspaced = (text: string): boolean => ANY_UNSPACED.test(text);

/**
 * The text with each unspaced character as a token of its own. It is written by its number, because the
 * tokenizer would drop Thai vowels and tones as accents. A gap is a token too: no word reaches across it.
 */
export function separateUnspaced(text: string): string {
  const composed = text.normalize("NFC");
  let previousEnd: number | null = null;
  return composed.replace(EACH_UNSPACED, (match, character: string, at: number) => {
    const between = previousEnd === null ? "" : composed.slice(previousEnd, at);
    previousEnd = at + match.length;
    const gap = between !== "" && !hasWordCharacter(between) ? ` ${TOKEN_LEAD}` : "";
    return `${gap} ${TOKEN_LEAD}${character.codePointAt(0)?.toString(36)} `;
  });
}

/** Whether a separated text ends in such a token, which is whole as it stands and begins no other. */
export function endsUnspaced(separated: string): boolean {
  const last = separated.split(" ").findLast(hasWordCharacter);
  return last?.startsWith(TOKEN_LEAD) ?? false;
}
