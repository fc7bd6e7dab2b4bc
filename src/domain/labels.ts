import { headingLevel, type TextMark } from "./markTypes";

/** In code points. */
export const TAG_NAME_MAX = 10;
export const TAGS_PER_CONVERSATION = 3;
export const TAGS_IN_APP = 24;

/** The name to store, or null for a blank or too long one. */
export function tagName(input: string): string | null {
  const name = input.trim();
  return name && [...name].length <= TAG_NAME_MAX ? name : null;
}

/** The partial name after an at sign that begins the text's last word; empty right after the sign. */
export function mentionQuery(text: string): string | null {
  return /(?:^|\s)@([^\s@]*)$/.exec(text)?.[1] ?? null;
}

/** The text under the first heading mark, or null. */
export function headingLabel(text: string, marks: readonly TextMark[]): string | null {
  const heading = marks.find((mark) => headingLevel(mark.type) > 0);
  return (heading && text.slice(heading.start, heading.end).trim()) || null;
}
