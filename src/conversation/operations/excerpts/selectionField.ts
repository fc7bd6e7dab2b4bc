import { composeAppearance } from "@/composer/field/composeAppearance";
import type { FieldChange, FieldKind } from "@/composer/field/composerField";
import { createField } from "@/composer/field/createField";
import { createEditHistory, type EditState } from "@/composer/field/editHistory";
import { caretAt, cutToLimit } from "@/composer/field/textChange";
import { fitHeight } from "@/design/fitHeight";
import type { Theme } from "@/design/theme/theme";
import { applyChange, type TextMark, type TextRange } from "@/domain";
import type { Content } from "@/drafts/content";
import { together } from "@/lib/listen";

interface SelectionFieldHost {
  text: string;
  marks: readonly TextMark[];
  theme: Theme;
  onSelection(selection: TextRange): void;
  /** Called during an edit, also within a word that is still being composed. */
  onEdit(typed: Content): void;
}

export type SelectionField = ReturnType<typeof createSelectionField>;

/**
 * A field that shows a text with its marks for selecting, and takes changes only between `beginEdit` and
 * `endEdit`. It is editable all along, because only an editable element can be selected in with the keys.
 */
export function createSelectionField(element: HTMLElement, kind: FieldKind, host: () => SelectionFieldHost) {
  const field = createField(element, kind);
  const steps = createEditHistory();
  /** The last finished state of the edit; null while selecting. */
  let edited: EditState | null = null;

  /** The text as it shows, with its marks. */
  function content(): Content {
    const typed = { text: field.text(), caret: field.selection().end };
    return edited ? applyChange(edited, typed) : host();
  }

  function draw() {
    const { text, theme } = host();
    field.draw(composeAppearance({ ...content(), storedText: text }, [], theme), []);
    if (element instanceof HTMLTextAreaElement) fitHeight(element);
  }

  function write(text: string, selection: TextRange) {
    field.write(text, selection);
    draw();
  }

  function takeChange({ text, composing, selectionBefore, cause }: FieldChange) {
    if (!edited) return write(host().text, selectionBefore);
    if (!composing) {
      const cut = cutToLimit(edited.text, { text, caret: field.selection().end });
      if (cut) field.write(cut.text, caretAt(cut.caret));
      const before = { ...edited, selection: selectionBefore };
      edited = { ...content(), selection: field.selection() };
      if (edited.text !== before.text) steps.record({ before, after: edited, cause });
    }
    host().onEdit(content());
    draw();
  }

  const stop = together(
    field.onChange(takeChange),
    field.onSelection(() => host().onSelection(field.selection())),
    field.onHistory((direction) => {
      field.commitComposition();
      const state = steps.move(direction);
      if (!state) return;
      edited = state;
      write(state.text, state.selection);
      host().onEdit(content());
    }),
    field.dispose,
  );
  write(host().text, caretAt(0));
  field.focus({ keyboard: false });

  return {
    draw,
    dispose: stop,
    text: field.text,
    /** Call it inside the press: later, a phone raises no keyboard. */
    beginEdit() {
      const { text, marks } = host();
      const { start, end } = field.selection();
      edited = { text, marks, selection: end > start ? { start, end } : caretAt(text.length) };
      field.focus({ keyboard: true });
      write(text, edited.selection);
    },
    /** What stands there, with a word that is still being composed. */
    edited() {
      field.commitComposition();
      return content();
    },
    endEdit() {
      edited = null;
      steps.clear();
      field.focus({ keyboard: false });
    },
  };
}
