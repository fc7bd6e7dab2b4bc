/*
 * Holds the text tables of all six languages against one another, with the English keys as the
 * measure. One group of tests runs for every language, English included, and checks keys,
 * characters and stated limits. A second runs for the translations and compares each text with its
 * English one. The last does similar checks on the web texts, which it collects from their
 * modules.
 */
import { describe, expect, test } from "vitest";
import {
  MAX_MESSAGE_ASSETS,
  MAX_MESSAGE_LENGTH,
  TAGS_IN_APP,
  TAGS_PER_CONVERSATION,
  TRASH_RETENTION_DAYS,
} from "@/domain";
import { LANGUAGE_IDS, type LanguageId } from "../preferences";
import type { StringKey, StringTable } from "../table";
import type { WebTexts } from "../webTexts";
import { en } from "./en";
import { es } from "./es";
import { ja } from "./ja";
import { pt } from "./pt";
import { ru } from "./ru";
import { zh } from "./zh";

const TABLES: Record<LanguageId, StringTable> = { en, pt, es, ja, ru, zh };
const KEYS = Object.keys(en) as StringKey[];
const TRANSLATIONS = LANGUAGE_IDS.filter((id) => id !== "en");

/** Every value that may equal the English one, and why. Any other is a text that nobody translated. */
const SAME_AS_ENGLISH: { reason: string; languages: LanguageId[]; keys: StringKey[] }[] = [
  { reason: "the product's name", languages: TRANSLATIONS, keys: ["appName", "storageUsageOrvelline"] },
  {
    reason: "the name of a format",
    languages: TRANSLATIONS,
    keys: ["attachmentGif", "introFmtMarkdown", "exportMarkdown", "introFmtPdf", "exportPdf"],
  },
  { reason: "a loanword", languages: ["pt", "es"], keys: ["mediaGifs", "integrationWidgets"] },
  {
    reason: "a loanword",
    languages: ["pt"],
    keys: ["mediaSoonLinks", "revealFilterLinks", "homeChecklist", "galleryDocs", "cacheTitle", "cacheSize"],
  },
  { reason: "a loanword", languages: ["es"], keys: ["editorTextSerif", "backgroundFromChat"] },
  { reason: "spelled alike", languages: ["pt", "es"], keys: ["original", "editorOriginal"] },
  { reason: "spelled alike", languages: ["pt"], keys: ["storageHeaviestOne"] },
  {
    reason: "spelled alike",
    languages: ["es"],
    keys: [
      "galleryVideo",
      "attachmentVideo",
      "introMenuVideo",
      "storageSliceVideos",
      "galleryVideos",
      "revealFilterVideos",
      "mediaVideos",
      "introTagB",
      "avatarColor",
    ],
  },
];

/**
 * What stands between thousands in each language: 12,345 in English is 12.345 in Portuguese. The
 * limit test swaps a single comma, which suffices below a million.
 */
const GROUP_SEPARATOR = { en: ",", pt: ".", es: ",", ja: ",", ru: " ", zh: "," };

/** The placeholders, signs and names that a translation carries over, in any order. */
function fixedPieces(text: string): string[] {
  // Sorting lets a translation reorder the pieces, but repeats still count: a placeholder used
  // twice in English must occur twice in the translation. A text without pieces gives an empty
  // list instead of null.
  return (text.match(/\{\w+\}|Orvelline|\.\.\.| · |[…›↓⋯×•\n]/g) ?? []).sort();
}

function keysWhere(matches: (key: StringKey) => boolean): StringKey[] {
  return KEYS.filter(matches).sort();
}

describe.each(LANGUAGE_IDS)("the table %s", (language) => {
  const table = TABLES[language];

  test("holds every key with a clean text", () => {
    expect(Object.keys(table).sort()).toEqual(KEYS.toSorted());
    // For English the comparison above is of the table with itself, so this number is what notices
    // a key added or lost there. It has to change with the tables.
    expect(Object.keys(table)).toHaveLength(1068);
    expect(keysWhere((key) => !table[key] || /['"\u00a0\u3000]/.test(table[key]))).toEqual([]);
    // This one text needs a space at an edge in every language; trimming it fails the test just as
    // a stray space elsewhere does.
    expect(keysWhere((key) => table[key] !== table[key].trim())).toEqual(["introMentionLead"]);
    // A header tells its back button from its close button by the label.
    expect(table.back).not.toBe(table.done);
  });

  test("states the limits that the app applies", () => {
    const longest = MAX_MESSAGE_LENGTH.toLocaleString("en").replace(",", GROUP_SEPARATOR[language]);
    const limits: [StringKey[], string | number][] = [
      [["messageTooLong", "pasteCut", "mergeTooLong"], longest],
      [["galleryLimitReached", "galleryTrayFull", "gallerySelectionHint"], MAX_MESSAGE_ASSETS],
      [["mediaTooLarge", "filesTooLarge"], 50],
      [["trashNote"], TRASH_RETENTION_DAYS],
      [["tagFull"], TAGS_PER_CONVERSATION],
      [["tagAppFull"], TAGS_IN_APP],
    ];
    for (const [keys, limit] of limits) {
      // The list of all numbers in the text must be exactly the limit, so a second number fails as
      // much as a wrong or absent one. The pattern takes one group of thousands along, so "12.345"
      // is one number and not two.
      for (const key of keys) expect(table[key].match(/\d+(?:[,. ]\d{3})?/g), key).toEqual([`${limit}`]);
    }
  });

  test("answers a name only when it is a key", () => {
    const names = ["reply", "constructor", "__proto__", "missing"];
    // Ordinary objects inherit the two names in the middle, so a table must not answer through a
    // prototype.
    expect(names.map((name) => Reflect.get(table, name))).toEqual([
      table.reply,
      undefined,
      undefined,
      undefined,
    ]);
  });
});

describe.each(TRANSLATIONS)("the translation %s", (language) => {
  const table = TABLES[language];

  test("keeps the placeholders, signs and product name of each English text", () => {
    for (const key of KEYS) expect(fixedPieces(table[key]), key).toEqual(fixedPieces(en[key]));
  });

  test("equals English only where a reason is given", () => {
    const allowed = SAME_AS_ENGLISH.flatMap(({ languages, keys }) =>
      languages.includes(language) ? keys : [],
    );
    // Both sides must match exactly: a listed key whose translation comes to differ from English
    // has to leave the list again.
    expect(keysWhere((key) => table[key] === en[key])).toEqual(allowed.sort());
  });
});

/**
 * Every export of these modules becomes a test case of its name and value, so each has to be a
 * function that takes a language tag and returns texts.
 */
const WEB_TEXTS = Object.values(
  import.meta.glob<Record<string, WebTexts<string>>>(["../web.ts", "../web/*.ts"], { eager: true }),
).flatMap(Object.entries<WebTexts<string>>);

test.each(WEB_TEXTS)("%s stand in every language, with the same placeholders", (_, texts) => {
  const placeholders = (text = "") => text.match(/\{\w+\}/g)?.sort();
  for (const [key, english] of Object.entries(texts("en")))
    for (const language of LANGUAGE_IDS) {
      const [text, place] = [texts(language)[key], `${key} in ${language}`];
      expect(text, place).toMatch(/\S/);
      expect(placeholders(text), place).toEqual(placeholders(english));
      // A single word may be spelled alike.
      if (language !== "en" && english.includes(" ")) expect(text, place).not.toBe(english);
    }
});
