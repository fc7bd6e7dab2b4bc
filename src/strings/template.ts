import { agreeWithCounts } from "./russianCounts";

/** Replaces each "{name}" that `values` has by its text, taken literally; other placeholders stay as written. */
export function fillTemplate(template: string, values: Readonly<Record<string, string | number>>): string {
  return template.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}

/** The count in plain digits, a space and the word: `one` for exactly 1, otherwise `many` as the count asks for it. */
export function pluralLabel(count: number, one: string, many: string): string {
  return agreeWithCounts(`${count} ${count === 1 ? one : many}`);
}
