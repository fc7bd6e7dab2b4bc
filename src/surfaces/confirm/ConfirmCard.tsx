/*
 * Draws a question over the screen with one confirming button, and reports the answer through two
 * callbacks. It keeps no state about the answer: pressing the scrim, the close button or Escape
 * calls `onCancel`, the main button calls `onConfirm`, and the card stays until its owner stops
 * rendering it. Its place is derived anew from the keyboard's height and the safe area at each
 * render, while the choice between modal and not is made once, at mount.
 */
import { useId, useState } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { feelWarning } from "@/design/haptics";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { Pressable } from "@/design/Pressable";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { fingerWrites } from "@/platform/input/whoLeads";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ConfirmCard.module.css";

export interface ConfirmCardProps {
  title: string;
  body?: string;
  confirmLabel: string;
  /**
   * Confirming doesn't take the card away, so the owner has to remove it here as well as in
   * `onCancel`.
   */
  onConfirm: () => void;
  onCancel: () => void;
  /**
   * True unless given. It selects the button's style and adds the delete icon; the warning haptic
   * comes either way.
   */
  destructive?: boolean;
  testID?: string;
}

/** Asks to confirm one action, for as long as its owner draws it. Escape cancels; Back is the screen's. */
export function ConfirmCard({
  title,
  body,
  confirmLabel,
  onConfirm,
  onCancel,
  destructive = true,
  testID = "confirm-card",
}: ConfirmCardProps) {
  const { cancel } = useAppLanguage().strings;
  const bodyId = useId();
  // The soft keyboard stays up for its field. Without one, keys must not go on writing under the question.
  const [modal] = useState(() => !fingerWrites());
  const keyboardHeight = useSheetKeyboardHeight();
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  // The two cases aren't added up: a keyboard of 300 gives 312 with a spacing of 12, whatever the
  // inset. Without a keyboard, an inset of 34 gives 34 and one of 0 gives 12.
  const bottom = keyboardHeight > 0 ? keyboardHeight + spacing.md : Math.max(bottomInset, spacing.md);
  // Keeps the same spacing free at the top, under the safe area, so that a long body can't push
  // the card off the screen.
  const maxHeight = `calc(100% - ${bottom + spacing.md}px - env(safe-area-inset-top))`;
  // Other keys pass through untouched, which matters when the card isn't modal and a text field
  // still has the focus.
  const cancelOnEscape = (event: KeyboardEvent) => {
    if (event.key !== "Escape") return;
    event.preventDefault();
    onCancel();
  };
  return (
    <Layer
      modal={modal}
      role="alertdialog"
      aria-label={title}
      aria-describedby={body ? bodyId : undefined}
      onKey={cancelOnEscape}
    >
      <Scrim dims label={cancel} onPress={onCancel} testID={`${testID}-scrim`} />
      <MorphGlassPill card className={styles.card} style={{ bottom, maxHeight }} testID={testID}>
        <div className={styles.heading}>
          <Text as="h2" variant="headline" className={styles.title}>
            {title}
          </Text>
          <Pressable
            label={cancel}
            hitSlop={10}
            className={styles.close}
            testID={`${testID}-close`}
            onPress={() => onCancel()}
          >
            <NativeControlIcon name="close" size={14} />
          </Pressable>
        </div>
        {body && (
          <Text as="p" id={bodyId} variant="callout" color="textSecondary" className={styles.body}>
            {body}
          </Text>
        )}
        <Pressable
          label={confirmLabel}
          className={destructive ? styles.destructive : styles.confirm}
          testID={`${testID}-confirm`}
          onPress={() => {
            // Comes first, so that the cue is given before whatever the owner does in answer.
            feelWarning();
            onConfirm();
          }}
        >
          {destructive && <NativeControlIcon name="delete" size={18} />}
          <Text variant="headline">{confirmLabel}</Text>
        </Pressable>
      </MorphGlassPill>
    </Layer>
  );
}
