import {
  INLINE_MARK_TYPES,
  locateEditAtCaret,
  type TextMark,
  type TextMarkType,
  type TextRange,
  type TypedReplacement,
  typesAt,
} from "@/domain";
import type { Content } from "@/drafts/content";
import type { Timers } from "@/platform/timers";
import { caretAt, isSameRange } from "./textChange";

/** A burst of selection changes is judged once, this long after the last. */
export const TYPING_SETTLE_MS = 50;

/** The inline types of the character before the caret. A highlight marks what stands there, so typing doesn't go on with it. */
export function inlineTypesAt(marks: readonly TextMark[], caret: number): TextMarkType[] {
  const types = typesAt(marks, caretAt(caret));
  return INLINE_MARK_TYPES.filter((type) => type !== "highlight" && types.has(type));
}

interface TypingStylesOptions {
  content(): Content;
  selection(): TextRange;
  composing(): boolean;
  timers: Timers;
  onChange(): void;
}

export type TypingStyles = ReturnType<typeof createTypingStyles>;

/** Styles chosen for characters not yet typed. They last while one types or deletes at the caret. */
export function createTypingStyles({ content, selection, composing, timers, onChange }: TypingStylesOptions) {
  // Typing at the caret leaves its distance from the text's end as it is.
  let pending: { types: ReadonlySet<TextMarkType>; fromEnd: number } | null = null;
  let cancelSettling = () => {};

  function clear() {
    cancelSettling();
    if (!pending) return;
    pending = null;
    onChange();
  }

  return {
    /** Null while none are pending; an empty set means plain text. */
    chosen: () => pending?.types ?? null,
    /** Those for what this change puts in. A keyboard may instead correct the word before the caret, which keeps its look. */
    chosenFor(previous: string, { text, caret }: TypedReplacement) {
      const begins = locateEditAtCaret(previous, text, caret).start;
      return pending && begins === previous.length - pending.fromEnd ? pending.types : null;
    },
    clear,
    toggle(type: TextMarkType) {
      const { text, marks } = content();
      const caret = selection().start;
      const types = new Set(pending?.types ?? inlineTypesAt(marks, caret));
      if (!types.delete(type)) types.add(type);
      pending = { types, fromEnd: text.length - caret };
      onChange();
    },
    /** To call after every change of the selection, and when a composition ends. */
    settle() {
      if (!pending) return;
      cancelSettling();
      cancelSettling = timers.after(TYPING_SETTLE_MS, () => {
        // Inside a composition the selection is the input method's, and often a range.
        if (!pending || composing()) return;
        if (!isSameRange(selection(), caretAt(content().text.length - pending.fromEnd))) clear();
      });
    },
    stop: () => cancelSettling(),
  };
}
