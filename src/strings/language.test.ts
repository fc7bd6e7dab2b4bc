/*
 * Runs the language lookup against a fake key-value store and a fake device locale. `start` gives
 * each test new copies of the modules, since they keep the loaded tables and the last answer
 * between calls. The tests follow a preference through to the tag, the texts and the document's
 * language, and cover a table that arrives late or not at all and a choice that can't be stored.
 */
import { afterEach, expect, test, vi } from "vitest";
import * as keyValue from "@/platform/fakes/keyValue";
import * as locale from "@/platform/fakes/locale";
import type { LanguageId } from "./preferences";

// Handed over as they are: imported inside the factory, they would be new copies after `resetModules`.
vi.mock("@/platform/storage/keyValue", () => keyValue);
vi.mock("@/platform/locale", () => locale);

const { Storage, storedValues } = keyValue;
const { fakeLocale } = locale;

/** The lookup as a new page has it: with no table but English. */
async function start(preference: string, deviceTags: string[] = []) {
  vi.resetModules();
  storedValues.set("orvelline.preferences.language", preference);
  fakeLocale.tags = deviceTags;
  // Imported after the reset, so that the spy sits on the same copy that the language modules get.
  const { diagnostics } = await import("@/diagnostics/diagnostics");
  const report = vi.spyOn(diagnostics, "report").mockImplementation(() => {});
  return { ...(await import("./language")), report };
}

afterEach(() => {
  vi.restoreAllMocks();
  // A `doMock` outlasts `resetModules`, so a later test would still get the failing table.
  vi.doUnmock("./tables/ru");
});

// The columns are the preference, the device's tags, the resulting tag and the word for "back". An
// empty first tag gives English; the second tag is never consulted.
test.each([
  ["system", [], "en", "Back"],
  ["system", ["", "ru"], "en", "Back"],
  ["system", ["de-DE", "ru"], "de-DE", "Back"],
  ["system", ["pt-PT"], "pt-PT", "Voltar"],
  ["system", ["RU-ua"], "RU-ua", "Назад"],
  ["system", ["ZH-Hant-TW"], "ZH-Hant-TW", "返回"],
  ["pt", ["ja"], "pt-BR", "Voltar"],
  ["en", ["ja"], "en", "Back"],
  ["es", [], "es", "Atrás"],
  ["zh", [], "zh-Hans", "返回"],
  ["ja", [], "ja", "戻る"],
])("%s on a device with %j starts as %s", async (preference, deviceTags, tag, back) => {
  const language = await start(preference, deviceTags);
  await language.loadLanguageInForce();

  expect(language.currentAppLanguage()).toMatchObject({ tag, preference, strings: { back } });
  // German has no table: the tag for dates stays "de-DE", but the document is marked with the
  // language of its texts.
  expect(fakeLocale.documentLanguage).toBe(tag === "de-DE" ? "en" : tag);
});

/** Whether the fonts on offer lack the language's letters. */
const SYSTEM_FONT: Record<LanguageId, boolean> = {
  pt: false,
  en: false,
  es: false,
  zh: true,
  ja: true,
  ru: false,
};

test.each(Object.entries(SYSTEM_FONT))("%s is drawn in the system font: %s", async (id, expected) => {
  const { scriptUsesSystemFont } = await start("en");
  // The capitals and the made-up region show that only the start of the tag counts, in either
  // case.
  expect(scriptUsesSystemFont(`${id.toUpperCase()}-XX`)).toBe(expected);
});

test("a start fetches one table; once the others are there, a change is synchronous", async () => {
  const language = await start("ja");
  await language.loadLanguageInForce();
  const { loadedTables } = await import("./loadedTables");
  expect(Object.keys(loadedTables.getSnapshot())).toHaveLength(2);
  await language.loadOtherLanguages();
  expect(Object.keys(loadedTables.getSnapshot())).toHaveLength(6);

  const first = language.currentAppLanguage();
  const labels: string[] = [];
  const leave = language.appLanguage.subscribe(() => labels.push(language.currentAppLanguage().strings.back));
  // Choosing the language already in force still notifies, which gives the first label, but the
  // record stays the same.
  first.setPreference("ja");
  expect(language.currentAppLanguage()).toBe(first);
  first.setPreference("es");
  expect(fakeLocale.documentLanguage).toBe("es");
  leave();
  first.setPreference("ja");

  expect(labels).toEqual(["戻る", "Atrás"]);
  expect(language.currentAppLanguage().strings).toBe(first.strings);
});

test("a language chosen before its table is there shows as soon as it arrives", async () => {
  const language = await start("en");
  const labels: string[] = [];
  language.appLanguage.subscribe(() => labels.push(language.currentAppLanguage().strings.back));
  language.setAppLanguage("ru");
  await vi.waitUntil(() => labels.length === 2, { timeout: 60_000 });
  expect(labels).toEqual(["Back", "Назад"]);
});

test("English stands in for a table that can't be fetched", async () => {
  vi.doMock("./tables/ru", () => Promise.reject(new Error("offline")));
  const language = await start("ru");
  await language.loadLanguageInForce();

  // Without a tag the lookup gives English.
  expect(language.currentAppLanguage().strings).toBe(language.stringsForLanguageTag());
  expect(language.report).toHaveBeenCalledExactlyOnceWith("language_table_load_failed", expect.any(Error));
});

test("the language stays when the choice can't be stored", async () => {
  const language = await start("en");
  const before = language.currentAppLanguage();
  vi.spyOn(Storage, "setItemSync").mockImplementation(() => {
    throw new Error("full");
  });
  language.setAppLanguage("ru");

  // The failed write is caught and reported, so the next read still finds "en".
  expect(language.currentAppLanguage()).toBe(before);
  expect(fakeLocale.documentLanguage).toBe("en");
});
