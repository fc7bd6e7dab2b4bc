import type { CSSProperties, Ref } from "react";
import type { TextMark, TypedReplacement } from "@/domain";
import type { ComposerSession } from "@/drafts/types";
import type { TextToolsStore } from "../textTools/textToolsStore";
import type { FieldKind } from "./composerField";

/** What the composer may ask of its input. Text that the session gets from elsewhere shows by itself. */
export interface ComposerInputHandle {
  focus(): void;
  blur(): void;
  hasFocus(): boolean;
  /** Call before sending or saving: afterwards the session holds the finished text. */
  commitComposition(): void;
  /** For a chosen mention: held to the limit, one step to undo, and the caret goes to the end. */
  replaceText(text: string): void;
}

/** The composer's rules and state, as its input needs them. */
export interface InputHost {
  /** The screen is the active one. The input gives up the focus when it no longer is. */
  active: boolean;
  expanded: boolean;
  /** An edit is drawn as a message bubble. */
  editBubble: boolean;
  /** The labels of the chosen mentions, in the order chosen. */
  mentionLabels: readonly string[];
  /** What to show in place of a typed change, if anything. Never asked in the middle of a composition. */
  continueTyped?(
    previous: string,
    typed: TypedReplacement,
    marks: readonly TextMark[],
    storedText: string,
  ): TypedReplacement | null;
  /** The person changed the text; `cut` says that not all of it fitted the length limit. */
  onEdited?(edit: { cut: boolean }): void;
  onFocusChange?(focused: boolean): void;
  /** Without it a picture on the clipboard isn't pasted. */
  onPasteImages?(pictures: readonly Blob[]): void;
  /** Ctrl or Cmd+Enter. */
  onSubmit?(): void;
}

export interface ComposerInputProps extends InputHost {
  session: ComposerSession;
  textTools?: TextToolsStore;
  /** By default the rich field, where the browser has what it needs. */
  kind?: FieldKind;
  /** For the field's own element: its font, colour, padding, and least and greatest height. */
  className?: string;
  style?: CSSProperties;
  ref?: Ref<ComposerInputHandle>;
}
