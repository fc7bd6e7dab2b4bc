/*
 * Holds the draft of a combination and shows it either as the finished bubble or in a textarea.
 * Each edit updates the draft here and is reported to the parent; from the draft, every render
 * derives the resolved and trimmed result, which feeds the bubble, the length check and the
 * confirm button. Confirming hands over the draft itself, not that result. The edit mode belongs
 * to the parent, which gets the height of the content as long as the bubble is shown.
 */
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { MessageLengthCounter } from "@/composer/MessageLengthCounter";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { classes } from "@/design/css";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import {
  applyChange,
  MAX_MESSAGE_LENGTH,
  type MarkedText,
  resolveTypedSyntax,
  trimWithMarks,
} from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { MessageBubbleTail } from "@/message/bubble/BubbleShape";
import { formatMessageTime } from "@/message/wording";
import { keyboard } from "@/platform/keyboard/keyboard";
import { observeSize } from "@/platform/measure";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ResourceBubbleHeader, ResourceBubbleRow } from "../../cell/ResourceBubble";
import type { MergeSheetState } from "../selection/selectionFlow";
import { MergeResultBody } from "./MergeResultBody";
import styles from "./MergeResultPreview.module.css";

interface MergeResultPreviewProps {
  sheet: MergeSheetState;
  /** The card has been lifted, and isn't on its way back. */
  shown: boolean;
  /**
   * Controlled by the parent, since the place of the card depends on it too.
   */
  editing: boolean;
  onEditingChange(editing: boolean): void;
  onTextChange(draft: MarkedText): void;
  /** The height that the rendered message needs; not reported while it is edited. */
  onContentHeight(height: number): void;
  onConfirm(combined: MarkedText): void;
  onClose(): void;
}

/** The combined message as it will look, or its text in an editor. */
export function MergeResultPreview({ sheet, shown, editing, ...on }: MergeResultPreviewProps) {
  const { sources, prefilled, status } = sheet;
  const { strings, tag } = useAppLanguage();
  // Taken once at mounting, so the time in the bubble doesn't move on while someone types.
  const [shownAt] = useState(Date.now);
  // Read from the sheet only at mounting; a later `sheet.draft` isn't taken over. The parent keys
  // this component by sheet, so another combination starts with its own draft.
  const [draft, setDraft] = useState(sheet.draft);
  // Derived for display and for the checks, and never written back: the textarea keeps the
  // characters as they were typed, and the caret doesn't jump.
  const resolved = resolveTypedSyntax(draft.text, draft.marks, prefilled.text);
  const result = trimWithMarks(resolved.text, resolved.marks);
  const busy = status.kind === "merging";
  const disabled = busy || !shown;
  // Counts the trimmed result in UTF-16 units, the same number that the counter shows, so an emoji
  // may count as two or more. A text of exactly the maximum length still passes.
  const tooLong = result.text.length > MAX_MESSAGE_LENGTH;
  const confirmable = !disabled && !tooLong && result.text !== "";

  const root = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const editor = useRef<HTMLTextAreaElement>(null);
  const editButton = useRef<HTMLElement>(null);
  // The parent passes a new function on each render; this one stays the same, so the observer
  // below isn't set up again each time.
  const reportHeight = useLatestCallback(on.onContentHeight);
  // Observes only while the bubble is shown. Switching to the editor runs the cleanup, and
  // switching back measures afresh, so an edit that made the message longer reaches the parent
  // then.
  useLayoutEffect(() => {
    if (editing || !content.current) return;
    // Rounded up: a sum of 412.3 is reported as 413, or the last line could be cut by a fraction
    // of a pixel.
    return observeSize(content.current, ({ height }) =>
      reportHeight(Math.ceil(height + spacing.sm + spacing.md)),
    );
  }, [editing, reportHeight]);
  // Moves the focus in once the card is lifted, so that the confirm shortcut is heard here. The
  // root has a `tabIndex` of -1 for this: it takes focus from code but is no tab stop.
  useEffect(() => {
    if (shown) root.current?.focus({ preventScroll: true });
  }, [shown]);

  function toggleEditing() {
    if (editing) keyboard.dismiss();
    // Within the tap, or a phone's keyboard stays down.
    flushSync(() => on.onEditingChange(!editing));
    // The new mode is already in the document after `flushSync`: on entering, the editor's ref is
    // set; on leaving, it is null and the focus goes back to the edit button, not to the page.
    (editor.current ?? editButton.current)?.focus({ preventScroll: true });
    // Puts the caret at the end, to write on from there. The flush changed just the mode, so this
    // `draft` is still the current one.
    editor.current?.setSelectionRange(draft.text.length, draft.text.length);
  }

  // Checks again although the button is disabled, because the keyboard shortcut comes here without
  // passing the button.
  function confirm() {
    if (!confirmable) return;
    keyboard.dismiss();
    on.onConfirm(draft);
  }

  // Hears the keys that bubble up from the textarea and the buttons. Enter alone isn't touched, so
  // it still makes a new line in the editor.
  function onKeyDown(event: KeyboardEvent) {
    if (event.key === "Enter" && (event.ctrlKey || event.metaKey)) confirm();
  }

  // Change by change: compared with the prefilled text alone, all between two edits would lose its marks.
  function edit({ value, selectionEnd }: HTMLTextAreaElement) {
    // The caret tells where the change was made: when "aa" becomes "aaa", the two texts alone
    // don't say which letter is new, and marks next to it could shift wrongly.
    const changed = applyChange(draft, { text: value, caret: selectionEnd });
    // The same value goes into the state here and to the parent, so both keep the same text and
    // marks.
    setDraft(changed);
    on.onTextChange(changed);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the shortcut does what the confirm button does
    <div
      ref={root}
      tabIndex={-1}
      className={classes(styles.root, editing && styles.editing)}
      data-testid="merge-native-content"
      onKeyDown={onKeyDown}
    >
      <div ref={content} className={styles.content}>
        {status.kind === "error" && (
          <Text as="p" role="alert" variant="excerpt" color="danger" cap={2}>
            {status.message}
          </Text>
        )}
        <ResourceBubbleRow>
          <div className={styles.bubble} data-testid="merge-result-bubble">
            <MessageBubbleTail color="var(--color-bubbleResource)" isOwn={false} testID="merge-result-tail" />
            <div className={styles.header}>
              <ResourceBubbleHeader
                name={strings.merged}
                countLabel={countText(strings, "messages", sources.length)}
              />
              <MorphGlassPill control className={styles.actions} testID="merge-actions-pill">
                <NativeGlassButton
                  ref={editButton}
                  appearance="plain"
                  inPill
                  symbol={editing ? "keyboard" : "rename"}
                  label={editing ? strings.done : strings.edit}
                  disabled={disabled}
                  onPress={toggleEditing}
                />
                <NativeGlassButton
                  appearance="plain"
                  inPill
                  symbol="save"
                  label={strings.combineMessages}
                  disabled={!confirmable}
                  busy={busy}
                  onPress={confirm}
                />
              </MorphGlassPill>
            </div>
            {editing ? (
              <textarea
                ref={editor}
                dir="auto"
                className={styles.editor}
                aria-label={strings.combinedMessage}
                value={draft.text}
                readOnly={disabled}
                onChange={(event) => edit(event.target)}
              />
            ) : (
              <MergeResultBody result={result} sources={sources} />
            )}
            <MessageLengthCounter length={result.text.length} />
            {tooLong && (
              <Text as="p" role="status" variant="footnote" color="danger">
                {strings.mergeTooLong}
              </Text>
            )}
            <Text
              aria-hidden
              variant="caption"
              color="textSecondary"
              align="end"
              cap={2}
              className={styles.time}
              testID="merge-preview-time"
            >
              {formatMessageTime(shownAt, tag)}
            </Text>
          </div>
        </ResourceBubbleRow>
      </div>
      {/* For a screen reader on a touch screen, which doesn't see the lifted card. */}
      <button
        type="button"
        tabIndex={-1}
        className="visually-hidden"
        aria-label={strings.close}
        onClick={on.onClose}
      />
    </div>
  );
}
