// In scripts that put no spaces between words, SQLite's tokenizer takes a whole clause for one word; Hebrew and
// Arabic write articles and prepositions onto theirs. Texts with such characters are therefore indexed a second
// time, with a token for each character; a word is then a phrase of them, and found anywhere in another.
import { hasWordCharacter } from "./characters";

const anyOf = (scripts: string[], property = "sc") =>
  scripts.map((name) => `\\p{${property}=${name}}`).join("");

const UNSPACED_SCRIPTS = anyOf(["Han", "Hiragana", "Katakana", "Thai", "Lao", "Khmer", "Myanmar"]);
/** Length and voicing signs that Unicode counts to no script. */
const SHARED_SIGNS = String.raw`\u3006\u30FC\uFF70\uFF9E\uFF9F\u3099\u309A`;
const JOINING_SCRIPTS = ["Hebrew", "Arabic"];
const JOINING_LETTER = String.raw`(?=\p{L})[${anyOf(JOINING_SCRIPTS)}]`;
const CHARACTER = String.raw`(?=[\p{L}\p{M}\p{N}])[${UNSPACED_SCRIPTS}${SHARED_SIGNS}]|${JOINING_LETTER}`;
/** Most people write no vowel signs, and a letter may be drawn out to fill its line. */
const VOWEL_SIGN = String.raw`(?=\p{M})[${anyOf(JOINING_SCRIPTS, "scx")}]|\u0640`;

/** One such character, with what parts no word after it: vowel signs, glyph variants and break hints. */
export const UNSPACED = String.raw`(${CHARACTER})(?:[\p{Cf}\p{Variation_Selector}]|${VOWEL_SIGN})*`;

const ANY_UNSPACED = new RegExp(UNSPACED, "u");
const EACH_UNSPACED = new RegExp(UNSPACED, "gu");

/** Private-use, so that no typed word begins like one of our tokens. Alone it stands for a gap. */
const TOKEN_LEAD = "\uE002";
const LETTER_BEFORE = "\uE003";

const IS_JOINING_LETTER = new RegExp(JOINING_LETTER, "u");

/** Whether the text has a Hebrew or Arabic letter, to which another one may have been written. */
export const hasJoiningLetter = (text: string): boolean => IS_JOINING_LETTER.test(text);

/**
 * The plain letters of such a character. Some texts, as from a PDF, hold the forms that a letter takes within
 * its word, and several letters in one.
 */
export const plainLetters = (character: string): string[] =>
  IS_JOINING_LETTER.test(character) ? (character.normalize("NFKD").match(/\p{L}/gu) ?? []) : [character];

export const hasUnspaced = (text: string): boolean => ANY_UNSPACED.test(text);

/**
 * The text with each unspaced character as a token of its own. It is written by its number, because the
 * tokenizer would drop Thai vowels and tones as accents. A gap is a token too: no word reaches across it.
 * Alphabets are small, and each letter stands in most texts, so its token also names the letter before it.
 */
export function separateUnspaced(text: string): string {
  const composed = text.normalize("NFC");
  let previousEnd: number | null = null;
  let before = "";
  return composed.replace(EACH_UNSPACED, (match, character: string, at: number) => {
    const between = previousEnd === null ? "" : composed.slice(previousEnd, at);
    previousEnd = at + match.length;
    const gap = between !== "" && !hasWordCharacter(between) ? ` ${TOKEN_LEAD}` : "";
    if (between !== "") before = "";
    const isJoining = IS_JOINING_LETTER.test(character);
    const tokens = plainLetters(character).map((letter) => {
      const code = letter.codePointAt(0)?.toString(36);
      const token = TOKEN_LEAD + code + (isJoining ? before : "");
      before = isJoining ? LETTER_BEFORE + code : "";
      return token;
    });
    return `${gap} ${tokens.join(" ")} `;
  });
}

const IMPLIED_LETTER = new RegExp(`^ ${TOKEN_LEAD}(\\w+) +(?=${TOKEN_LEAD}\\w+${LETTER_BEFORE}\\1 )`);
/** Hebrew and Arabic begin where other such characters have other numbers. */
const LONE_LETTER = new RegExp(`^ ${TOKEN_LEAD}1\\w\\w $`);

/**
 * A query's word in the form of those texts. What comes before it is open, so its first letter is left to the
 * token of the second.
 */
export const toUnspacedPhrase = (word: string): string => separateUnspaced(word).replace(IMPLIED_LETTER, "");

/** Whether a word in that form also stands for longer tokens: "word" while it is typed, as a last word may be. */
export function isOpen(phrase: string, isLast: boolean): boolean {
  if (LONE_LETTER.test(phrase)) return true;
  return isLast && !phrase.split(" ").findLast(hasWordCharacter)?.startsWith(TOKEN_LEAD);
}
