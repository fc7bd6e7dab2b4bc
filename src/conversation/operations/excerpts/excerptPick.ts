import type { TextMark, TextRange } from "@/domain";

/** The text in which a part is selected. */
export interface SelectionSource {
  id: string;
  text: string;
  marks?: readonly TextMark[];
  isOwn?: boolean;
  /** The document has more text after this. */
  goesOn?: boolean;
}

/** A selected part: `excerpt` is exactly the text between the offsets, never blank and not trimmed. */
export interface ExcerptPick extends TextRange {
  excerpt: string;
}

export type ExcerptAction = "copy" | "edit" | "mark" | "derive";

/** The pick of a selection made in either direction; null when it holds nothing but white space. */
export function pickFromSelection(text: string, selection: TextRange): ExcerptPick | null {
  const start = Math.min(selection.start, selection.end);
  const end = Math.max(selection.start, selection.end);
  const excerpt = text.slice(start, end);
  return excerpt.trim() === "" ? null : { start, end, excerpt };
}

export function excerptActions(canEdit: boolean, canMark: boolean): ExcerptAction[] {
  const offered = { copy: true, edit: canEdit, mark: canMark, derive: true };
  return (["copy", "edit", "mark", "derive"] as const).filter((action) => offered[action]);
}

/** A tap on a control may collapse the selection just before it presses; so long the pick outlives that. */
const LOST_PICK_MS = 700;

/** Follows a selection, and answers the pick that an action is meant for. */
export function createPickMemory(now: () => number) {
  let remembered: ExcerptPick | null = null;
  let lostAt: number | null = null;
  return {
    follow(pick: ExcerptPick | null): void {
      remembered = pick ?? remembered;
      lostAt = pick ? null : (lostAt ?? now());
    },
    current: () => (lostAt === null || now() - lostAt < LOST_PICK_MS ? remembered : null),
  };
}
