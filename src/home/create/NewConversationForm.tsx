/*
 * Takes an optional title and a first note, and either creates a conversation from them or keeps
 * them as a draft. The texts live in useDraftTexts: typing goes through `change`, and both buttons
 * call `save` before they hand control to the parent. While the parent reports `saving`, the
 * fields are read-only and the actions are blocked. NoteStatus shows the length and the state of
 * the draft, and offers to discard it.
 */
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { MAX_MESSAGE_LENGTH } from "@/domain";
import { deleteByHand, isCompositionKey } from "@/platform/input/textEditing";
import { keyboard } from "@/platform/keyboard/keyboard";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { BottomSheetTextInput } from "@/surfaces/sheets/sheetContent";
import styles from "./NewConversationSheet.module.css";
import { NoteStatus } from "./NoteStatus";
import { useDraftTexts } from "./useDraftTexts";

export interface NewConversationFormProps {
  /** A creation is running: nothing can be changed, and the sheet can't be dismissed. */
  saving: boolean;
  /** Called once the sheet has closed, and at once by "Draft". */
  onCancel: () => void;
  /** Gets the title trimmed and the note as typed. */
  onCommit: (title: string, note: string) => void;
}

/**
 * An Enter pressed during composition belongs to the input method, where it confirms a word, so it
 * must neither move the focus nor create anything.
 */
const isEnter = ({ key, nativeEvent }: KeyboardEvent) => key === "Enter" && !isCompositionKey(nativeEvent);

export function NewConversationForm({ saving, onCancel, onCommit }: NewConversationFormProps) {
  const { strings } = useAppLanguage();
  const titleField = useRef<HTMLInputElement>(null);
  const noteField = useRef<HTMLTextAreaElement>(null);
  // `save` tells whether the texts were kept. "Draft" depends on that answer, while `create` goes
  // on without it, because onCommit carries the texts.
  const { title, note, restored, refused, change, save, discard } = useDraftTexts();
  // Set only by "Draft" once its save has succeeded. In the status a refused or a restored draft
  // goes before it.
  const [saved, setSaved] = useState(false);
  // Blank space at the ends counts neither as content nor towards the limit, though onCommit gets
  // the note with it.
  const count = note.trim().length;
  const hasContent = count > 0 || title.trim() !== "";
  // A title alone is enough. A note of exactly MAX_MESSAGE_LENGTH can still be created; one
  // character more takes the button away.
  const canCreate = hasContent && !saving && count <= MAX_MESSAGE_LENGTH;

  // Runs once, before the first paint, so the sheet appears with the focus already in the note and
  // not in the title above it.
  useLayoutEffect(() => {
    const field = noteField.current;
    if (!field) return;
    field.focus({ preventScroll: true });
    // A restored note goes on where it broke off.
    field.setSelectionRange(field.value.length, field.value.length);
    // Brings the end of a note taller than its field into view, where the caret stands.
    field.scrollTop = field.scrollHeight;
  }, []);

  const create = () => {
    // The keyboard shortcut gets here without the button, so the button's disabled state alone
    // would not stop a second creation or an empty one.
    if (!canCreate) return;
    // The clear after the creation must know these texts, or the closing sheet would store them again.
    save();
    onCommit(title.trim(), note);
  };
  const createOnShortcut = (event: KeyboardEvent) => {
    // Ctrl+Enter and Cmd+Enter create from either field, as their key events bubble up to the
    // form. A plain Enter in the note is left alone and starts a new line.
    if (!isEnter(event) || !(event.ctrlKey || event.metaKey)) return;
    event.preventDefault();
    create();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the shortcut of both fields arrives here
    <div className={styles.form} onKeyDown={createOnShortcut}>
      <BottomSheetTextInput
        ref={titleField}
        className={styles.title}
        aria-label={strings.conversationTitle}
        placeholder={strings.optionalTitle}
        value={title}
        readOnly={saving}
        autoCapitalize="sentences"
        autoComplete="off"
        autoCorrect="off"
        spellCheck={false}
        enterKeyHint="next"
        onChange={(event) => change({ title: event.target.value })}
        onKeyDown={(event) => {
          // Ctrl+Enter passes here as well: the focus moves to the note first, then the event
          // reaches the form, which creates.
          if (!isEnter(event)) return;
          event.preventDefault();
          noteField.current?.focus();
        }}
      />
      <div className={styles.noteBox}>
        <BottomSheetTextInput
          multiline
          ref={noteField}
          className={styles.note}
          aria-label={strings.firstNote}
          placeholder={strings.firstNotePlaceholder}
          value={note}
          readOnly={saving}
          onChange={(event) => change({ note: event.target.value })}
        />
        {(canCreate || saving) && (
          <NativeGlassButton
            className={styles.create}
            symbol="send"
            appearance="filled"
            size="composer"
            label={strings.createConversation}
            busy={saving}
            disabled={!canCreate}
            onPress={create}
          />
        )}
      </div>
      <div className={styles.footer}>
        <NoteStatus
          count={count}
          draft={
            refused && hasContent ? "refused" : restored && hasContent ? "restored" : saved ? "saved" : null
          }
          locked={saving}
          onDiscard={() => {
            deleteByHand(titleField.current);
            deleteByHand(noteField.current);
            discard();
          }}
        />
        <NativeGlassButton
          symbol="save"
          compact
          title={strings.newDraft}
          label={strings.newDraft}
          disabled={!hasContent || saving}
          testID="new-conversation-save-draft"
          onPress={() => {
            // Closing now would drop the only copy of the texts.
            if (!save()) return;
            setSaved(true);
            // Reached only after a successful save, so the sheet can close with the texts kept.
            keyboard.dismiss();
            onCancel();
          }}
        />
      </div>
    </div>
  );
}
