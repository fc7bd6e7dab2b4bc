import { constantTable } from "./constantTable";
import type { LanguageId } from "./preferences";
import type { StringTable, Texts } from "./table";
import type { CountKey } from "./tables/en";
import { fillTemplate } from "./template";

/** The forms that `Intl.PluralRules` names for whole numbers below a million. */
interface PluralForms {
  en: "one" | "other";
  pt: "one" | "other";
  es: "one" | "other";
  ru: "one" | "few" | "many";
  ja: "other";
  zh: "other";
}

/**
 * A text in each plural form of its language; "{n}" is the count. `1` holds the text for exactly one thing, where that
 * is worded differently. The form "one" can't hold it, because Russian uses "one" for 21 too, and Portuguese for 0.
 */
export type CountedText<Language extends LanguageId> = Readonly<Record<PluralForms[Language], string>> & {
  readonly 1?: string;
};

export type { CountKey };

/** The counted texts of one language, made from its table's own as far as these go. */
export type CountedTexts<Language extends LanguageId> = (
  texts: Texts,
) => Readonly<Record<CountKey, CountedText<Language>>>;

type AnyCountedText = Readonly<Partial<Record<Intl.LDMLPluralRule | 1, string>>>;

const COUNTS = Symbol();

/** Part of every table, so that whoever has a table can say a count in its language. */
export type WithCounts = {
  readonly [COUNTS]: { rules: Intl.PluralRules; texts: Readonly<Record<CountKey, AnyCountedText>> };
};

export function stringTable(
  language: LanguageId,
  counted: (texts: Texts) => Readonly<Record<CountKey, AnyCountedText>>,
  texts: Texts,
): StringTable {
  const rules = new Intl.PluralRules(language);
  return constantTable({ ...texts, [COUNTS]: { rules, texts: counted(texts) } });
}

/** Says a count in the table's language. `values` fill the text's other placeholders. */
export function countText(
  strings: StringTable,
  key: CountKey,
  count: number,
  values?: Readonly<Record<string, string>>,
): string {
  const { rules, texts } = strings[COUNTS];
  const forms = texts[key];
  const text = (count === 1 && forms[1]) || forms[rules.select(count)] || forms.other;
  return fillTemplate(text ?? "", { ...values, n: count, count });
}
