import type { TextMarkType, TextRange } from "@/domain";
import type { ComposeAppearance } from "./composeAppearance";
import type { FieldKind } from "./composerField";

/** What differs between the two kinds of field: how an element holds text, a selection and looks. */
export interface FieldSurface {
  readonly kind: FieldKind;
  readonly element: HTMLElement;
  readText(): string;
  /** Null when the selection is elsewhere. */
  readSelection(): TextRange | null;
  /** Never during a composition. The selection must be written afterwards. */
  writeText(text: string): void;
  /** Takes this much off the text's start, before a running composition. False where that can't be done without ending it. */
  removeStart(length: number, composed: string): boolean;
  /** Call it only while the element has the focus, or the element would take it. */
  writeSelection(selection: TextRange): void;
  /** Browsers scroll to the caret only after their own edits. */
  revealCaret(): void;
  /** `composed` is the text of the running composition, or null. */
  draw(appearance: ComposeAppearance, pendingTypes: readonly TextMarkType[], composed: string | null): void;
}
