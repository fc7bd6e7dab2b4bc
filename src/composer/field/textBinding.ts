import {
  applyChange,
  MAX_MESSAGE_LENGTH,
  sliceMarks,
  type TextMark,
  type TextRange,
  type TypedReplacement,
} from "@/domain";
import { type Content, contentOf, isSameContent } from "@/drafts/content";
import type { ComposerSession, ComposerSnapshot } from "@/drafts/types";
import { together } from "@/lib/listen";
import type { ComposerField, FieldChange, HistoryDirection } from "./composerField";
import { createEditHistory, type EditState } from "./editHistory";
import type { InputHost } from "./inputProps";
import { caretAt, cutToLimit } from "./textChange";
import type { TypingStyles } from "./typingStyles";

interface BindingOptions {
  field: ComposerField;
  session: ComposerSession;
  styles: TypingStyles;
  continueTyped: NonNullable<InputHost["continueTyped"]>;
  /** The person changed the text. */
  onEdited(edit: { cut: boolean }): void;
  /** Text or marks changed, by whomever, and the field holds the session's text. */
  onContent(): void;
}

export type TextBinding = ReturnType<typeof bindText>;

const draftOf = ({
  editingMessageId,
  focusKind,
  focusOriginMessageId,
  continueFocusMessageId,
}: ComposerSnapshot) => editingMessageId ?? `${focusKind} ${focusOriginMessageId ?? continueFocusMessageId}`;

/**
 * Keeps a field and a session in step. What is typed goes to the session, with its marks; the field is
 * written to only when the session's text is another than the one typed.
 */
export function bindText({ field, session, styles, continueTyped, onEdited, onContent }: BindingOptions) {
  const steps = createEditHistory();
  let seen = session.getSnapshot();
  let storing = false;
  /** A composition replaces its text many times. For marks and history it is one change, from this state. */
  let beforeComposition: EditState | null = null;

  const current = (selection = field.selection()): EditState => ({ ...contentOf(seen), selection });

  function store({ text, marks }: Content) {
    storing = true;
    session.setContent({ text, marks });
    storing = false;
    seen = session.getSnapshot();
    // One of the session's listeners may have changed it again.
    if (seen.text !== text) showSessionText();
    if (text === "" && !field.composing()) styles.clear();
    onContent();
  }

  /** Makes a finished change: the field shows it, the session holds it, and it can be undone. */
  function finish(before: EditState, after: EditState, cause: FieldChange["cause"] = "other") {
    if (field.text() !== after.text) field.write(after.text, after.selection);
    if (after.text !== before.text || !isSameContent(before, after)) steps.record({ before, after, cause });
    store(after);
  }

  function continuation(before: Content, typed: TypedReplacement): TypedReplacement | null {
    const continued = continueTyped(before.text, typed, before.marks, seen.storedText);
    return continued && continued.text.length <= MAX_MESSAGE_LENGTH ? continued : null;
  }

  function takeChange({ text, composing, selectionBefore, cause }: FieldChange) {
    const before = beforeComposition ?? current(selectionBefore);
    const selection = field.selection();
    const typed = { text, caret: selection.end };
    beforeComposition = composing ? before : null;
    if (composing) {
      store(applyChange(before, typed, styles.chosenFor(before.text, typed)));
      return onEdited({ cut: false });
    }
    const cut = cutToLimit(before.text, typed);
    const ruled = cut ?? continuation(before, typed);
    const content = applyChange(before, ruled ?? typed, styles.chosenFor(before.text, typed));
    finish(before, { ...content, selection: ruled ? caretAt(ruled.caret) : selection }, cause);
    styles.settle();
    onEdited({ cut: cut !== null });
  }

  function travel(direction: HistoryDirection) {
    field.commitComposition();
    const state = steps.move(direction);
    if (!state) return;
    field.write(state.text, state.selection);
    store(state);
    styles.clear();
    onEdited({ cut: false });
  }

  function showSessionText(selection = caretAt(seen.text.length)) {
    beforeComposition = null;
    field.write(seen.text, selection);
  }

  /** Where the person types stays there when a stored draft comes in front of what was typed before it was read. */
  function movedSelection(last: ComposerSnapshot): TextRange | undefined {
    if (!last.text || draftOf(seen) !== draftOf(last) || !seen.text.endsWith(last.text)) return undefined;
    const { start, end } = field.selection();
    const added = seen.text.length - last.text.length;
    return { start: start + added, end: end + added };
  }

  /** Takes a sent text off the front, from which the next message's first word is already being composed. */
  function keepComposing(last: ComposerSnapshot): boolean {
    const sent = last.text.length - seen.text.length;
    if (!beforeComposition || !last.sending || !last.text.endsWith(seen.text) || !field.removeStart(sent))
      return false;
    const { text, marks, selection } = beforeComposition;
    const rest = { start: sent, end: text.length };
    beforeComposition = {
      text: text.slice(sent),
      marks: sliceMarks(marks, rest),
      selection: { start: selection.start - sent, end: selection.end - sent },
    };
    return true;
  }

  function followSession() {
    if (storing) return;
    const last = seen;
    seen = session.getSnapshot();
    const replaced = seen.text !== last.text;
    // Undoing must neither bring a sent text back nor carry one draft's text into another.
    if (replaced || draftOf(seen) !== draftOf(last)) steps.clear();
    if (replaced) {
      if (!keepComposing(last)) showSessionText(movedSelection(last));
      styles.clear();
    }
    // What is typed now begins the next message, and is told from the sent text by standing behind it.
    if (seen.sending && !last.sending) field.select(caretAt(seen.text.length));
    if (replaced || seen.marks !== last.marks || seen.storedText !== last.storedText) onContent();
  }

  showSessionText();

  return {
    /** A change made by a command, held to the length limit. Commit a composition before working it out. */
    replace(wanted: TypedReplacement) {
      const before = current();
      const cut = cutToLimit(before.text, wanted);
      const kept = cut ?? wanted;
      field.write(kept.text, caretAt(kept.caret));
      finish(before, { ...applyChange(before, kept), selection: caretAt(kept.caret) });
      onEdited({ cut: cut !== null });
    },
    setMarks(marks: readonly TextMark[]) {
      const before = current();
      finish(before, { ...before, marks });
    },
    stop: together(field.onChange(takeChange), field.onHistory(travel), session.subscribe(followSession)),
  };
}
