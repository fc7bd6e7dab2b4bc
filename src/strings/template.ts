/** Replaces each "{name}" that `values` has by its text, taken literally; other placeholders stay as written. */
export function fillTemplate(template: string, values: Readonly<Record<string, string | number>>): string {
  return template.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}

/** For a sentence that ends in a date or time: "2026 г." and "3:45 a.m." bring a full stop of their own. */
export const withOneFullStop = (sentence: string): string => sentence.replace(/\.{2}$/, ".");
