import type { TextMarkType, TextRange } from "@/domain";
import type { ComposeAppearance } from "./composeAppearance";

/** "rich" shows formatting as it is typed; "plain" is the `textarea` for browsers that can't. */
export type FieldKind = "rich" | "plain";

export type HistoryDirection = "undo" | "redo";

export interface FieldChange {
  /** The whole text, with "\n" for a line break. */
  text: string;
  /** A composition is still open. Its end is always reported, also when the text stays as it is. */
  composing: boolean;
  /** The selection that the change, or the composition it belongs to, began with. */
  selectionBefore: TextRange;
  /** Typing and deleting join into one step of the history, as do dragged words that leave and arrive; anything else stands alone. */
  cause: "typing" | "deleting" | "leaving" | "arriving" | "other";
}

/** A text field that owns its text while a person types. Offsets count UTF-16 units. */
export interface ComposerField {
  readonly kind: FieldKind;
  text(): string;
  /** Read live. Without the focus it is the selection that the field will return to. */
  selection(): TextRange;
  /** Replaces the text without reporting it. A running composition is ended first, as it wouldn't survive. */
  write(text: string, selection: TextRange): void;
  /** Takes this much off the start of the text and leaves a running composition alone. False if there is none, or it can't. */
  removeStart(length: number): boolean;
  select(selection: TextRange): void;
  /** Scrolls the caret into view, if the field has it. */
  revealCaret(): void;
  /** Takes the focus. Without the option, whether the soft keyboard comes up stays as it was. */
  focus(options?: { keyboard: boolean }): void;
  blur(): void;
  hasFocus(): boolean;
  composing(): boolean;
  /** Ends a running composition with the text it has, and reports that before it returns. */
  commitComposition(): void;
  /** Ignored when the field's text is no longer the appearance's. The plain field draws nothing. */
  draw(appearance: ComposeAppearance, pendingTypes: readonly TextMarkType[]): void;

  onChange(listener: (change: FieldChange) => void): () => void;
  onSelection(listener: () => void): () => void;
  /** The focus counts as kept while it is in the text tools. */
  onFocusChange(listener: (focused: boolean) => void): () => void;
  onHistory(listener: (direction: HistoryDirection) => void): () => void;
  dispose(): void;
}
