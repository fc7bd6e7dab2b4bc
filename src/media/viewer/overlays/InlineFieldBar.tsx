/*
 * Shows a card with a cancel button, a textarea and a submit button in a modal layer, and reports
 * edits, cancelling and submitting through callbacks. The text makes a round trip: an edit goes
 * out through `onChangeText` and shows once the owner passes it back as `value`. Back, the scrim
 * and the cancel button share `cancel`, while the submit button and the keys lead to `onSubmit`.
 * While `busy` is set, neither way works and the text is read-only.
 */
import { type ReactNode, useLayoutEffect, useRef } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { feelTap } from "@/design/haptics";
import { Icon } from "@/design/icons/Icon";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { useViewport } from "@/design/layers/viewport";
import { Pressable } from "@/design/Pressable";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { spacing } from "@/design/theme/tokens";
import { useFittedHeight } from "@/design/useFittedHeight";
import { isCompositionKey, shortcutKey } from "@/platform/input/textEditing";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./overlays.module.css";

const DEFAULT_MAX_LENGTH = 4000;

interface InlineFieldBarProps {
  value: string;
  label: string;
  placeholder?: string;
  submitLabel?: string;
  /** Without it Enter submits. */
  multiline?: boolean;
  scrim?: boolean;
  selectOnFocus?: boolean;
  busy?: boolean;
  /** There is nothing to submit. */
  blank?: boolean;
  /** Whatever cancels asks first. */
  changed?: boolean;
  /**
   * The browser holds typing and pasting to this, but a longer `value` from the owner is shown
   * whole.
   */
  maxLength?: number;
  /** Stands above the field. */
  context?: ReactNode;
  /**
   * Also the prefix for the parts: `inline-field` gives `inline-field-input`,
   * `inline-field-submit` and so on.
   */
  testID?: string;
  onChangeText: (text: string) => void;
  onCancel: () => void;
  onSubmit: () => void;
}

/** A text field on a card above the keyboard, over everything else. Its owner keeps the text. */
export function InlineFieldBar({
  value,
  label,
  placeholder = label,
  submitLabel,
  multiline = true,
  scrim = true,
  selectOnFocus = false,
  busy = false,
  blank = false,
  changed = false,
  maxLength = DEFAULT_MAX_LENGTH,
  context,
  testID = "inline-field",
  onChangeText,
  onCancel,
  onSubmit,
}: InlineFieldBarProps) {
  const { strings } = useAppLanguage();
  const keyboardHeight = useSheetKeyboardHeight();
  const { insets } = useViewport();
  const field = useRef<HTMLTextAreaElement>(null);
  useFittedHeight(field, value);
  // At once, because a phone raises its keyboard only inside the tap.
  useLayoutEffect(() => {
    // Without `selectOnFocus` both ends of the selection are the text's end, which puts the caret
    // there; with it the selection runs from 0 and covers everything.
    const end = field.current?.value.length ?? 0;
    field.current?.focus({ preventScroll: true });
    field.current?.setSelectionRange(selectOnFocus ? 0 : end, end);
    field.current?.scrollTo({ top: field.current.scrollHeight });
  }, [selectOnFocus]);

  // While busy this stops at the first operand, so a save under way can't be cancelled and no
  // question appears.
  const cancel = () => busy || leaveEdits(changed, onCancel);
  const cannotSubmit = busy || blank;
  function submitByKey(event: KeyboardEvent) {
    // The target is checked because keys from the whole layer arrive here, and Enter on a focused
    // button must still press that button. An Enter that belongs to text composition doesn't
    // submit either.
    const endsLine = event.key === "Enter" && event.target === field.current && !isCompositionKey(event);
    // What `shortcutKey` reads as "enter" submits in both modes. Other keys pass through, except a
    // plain Enter in the field when it isn't multiline.
    if (shortcutKey(event) !== "enter" && (multiline || !endsLine)) return;
    // Comes before the check below, so that Enter on a blank or busy field doesn't put a line
    // break into it.
    event.preventDefault();
    if (!cannotSubmit) onSubmit();
  }

  // An open keyboard sets the height, plus a small gap. Without one the card keeps clear of the
  // screen's inset, and by at least `spacing.md` where that is smaller or zero.
  const bottom = keyboardHeight > 0 ? keyboardHeight + spacing.xs : Math.max(insets.bottom, spacing.md);
  return (
    <Layer modal aria-label={label} testID={testID} onBack={cancel} onKey={submitByKey}>
      {scrim && <Scrim dims label={strings.cancel} testID={`${testID}-scrim`} onPress={cancel} />}
      <MorphGlassPill className={styles.card} style={{ bottom }}>
        {context}
        <div className={styles.row}>
          <Pressable
            label={strings.cancel}
            disabled={busy}
            className={styles.button}
            testID={`${testID}-cancel`}
            onPress={() => {
              feelTap();
              cancel();
            }}
          >
            <Icon name="close" size={26} color="var(--color-textSecondary)" />
          </Pressable>
          <textarea
            ref={field}
            rows={1}
            dir="auto"
            value={value}
            maxLength={maxLength}
            readOnly={busy}
            placeholder={placeholder}
            enterKeyHint={multiline ? undefined : "done"}
            aria-label={label}
            className={styles.input}
            data-testid={`${testID}-input`}
            onChange={(event) => onChangeText(event.target.value)}
          />
          <Pressable
            label={submitLabel ?? strings.done}
            disabled={cannotSubmit}
            aria-busy={busy}
            className={styles.button}
            testID={`${testID}-submit`}
            onPress={() => {
              feelTap();
              // Needs no check of its own, as the button is disabled whenever `cannotSubmit`
              // holds.
              onSubmit();
            }}
          >
            <span className={styles.submit}>
              <Icon name="check" size={26} />
            </span>
          </Pressable>
        </div>
      </MorphGlassPill>
    </Layer>
  );
}
