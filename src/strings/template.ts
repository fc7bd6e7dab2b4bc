/** Replaces each "{name}" that `values` has by its text, taken literally; other placeholders stay as written. */
export function fillTemplate(template: string, values: Readonly<Record<string, string | number>>): string {
  return template.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}

/**
 * For a sentence that ends in a date or time: "2026 г." and "3:45 a.m." bring a full stop of their own, and after
 * "17日" stands a wide one.
 */
export const withOneFullStop = (sentence: string): string =>
  sentence.replace(/\.{2}$/, ".").replace(/日\.$/, "日。");

/** With a full stop, unless it ends like a sentence as it is. */
export const asSentence = (text: string): string => (/[.!?…。！？]$/.test(text) ? text : `${text}.`);

/** One after another; what is false or empty is left out. The full stops of Japanese and Chinese bring their own space. */
export const joinSentences = (...sentences: (string | false)[]): string =>
  sentences
    .filter(Boolean)
    .join(" ")
    .replace(/([。！？]) /g, "$1");
