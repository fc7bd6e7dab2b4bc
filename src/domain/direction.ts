/** Whether the text has letters that are written from right to left. */
export const hasRightToLeft = (text: string): boolean =>
  /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/.test(text);

/**
 * Words in front of a text. Where that is written from right to left, they are set apart, or the line would take their
 * direction and show its words in the wrong order. Without another text, the words are such a text within a sentence.
 */
export const setApart = (words: string, text = words): string =>
  hasRightToLeft(text) ? `\u2068${words}\u2069` : words;
