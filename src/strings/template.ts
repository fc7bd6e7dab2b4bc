/** Replaces each "{name}" that `values` has by its text, taken literally; other placeholders stay as written. */
export function fillTemplate(template: string, values: Readonly<Record<string, string | number>>): string {
  return template.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}

/**
 * For a full stop after a text that may have an end of its own: a whole sentence, or a date or time like "2026 г." and
 * "3:45 a.m.". After "17日" stands a wide one.
 */
export const withOneFullStop = (sentence: string): string =>
  sentence.replace(/([.!?…。！？])\.$/, "$1").replace(/日\.$/, "日。");

/** One after another; what is false or empty is left out. The full stops of Japanese and Chinese bring their own space. */
export const joinSentences = (...sentences: (string | false)[]): string =>
  sentences
    .filter(Boolean)
    .join(" ")
    .replace(/([。！？]) /g, "$1");
