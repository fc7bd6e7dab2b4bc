/*
 * Draws the strip that names a message and quotes up to three lines of it, with a cancel button if
 * the caller can cancel. The visible texts are hidden from assistive technology, and one label on
 * the note speaks for them, so nothing is read twice.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import { type RelationKind, RelationRule } from "@/message/RelationRule";
import styles from "./ComposerContextBar.module.css";

interface ComposerContextBarProps {
  title: string;
  accessibilityTitle?: string;
  kind?: RelationKind;
  excerpt?: string;
  excerptMuted?: boolean;
  /**
   * Without it the button takes the title as its label.
   */
  cancelLabel?: string;
  cancelHint?: string;
  /** Without it there is no cancel button. */
  onCancel?(): void;
  disabled?: boolean;
}

/** Says above the composer which message the text belongs to. */
export function ComposerContextBar({
  title,
  accessibilityTitle,
  kind = "reply",
  excerpt,
  excerptMuted = false,
  cancelLabel,
  cancelHint,
  onCancel,
  disabled = false,
}: ComposerContextBarProps) {
  // Joins title and excerpt for the spoken label: "Continuing from" and "First\nsecond" give
  // "Continuing from: First second". A missing or empty excerpt is filtered out, so that no colon
  // trails the title.
  const spoken = [accessibilityTitle ?? title, excerpt?.replaceAll("\n", " ")].filter(Boolean).join(": ");
  return (
    <div className={styles.bar} data-testid="composer-context-bar">
      <div className={styles.rule}>
        <RelationRule kind={kind} color="var(--color-accent)" />
      </div>
      <div className={styles.texts} role="note" aria-label={spoken}>
        <Text variant="footnoteStrong" color="textSecondary" aria-hidden="true">
          {title}
        </Text>
        {excerpt && (
          <Text
            variant="excerpt"
            color={excerptMuted ? "textSecondary" : "textPrimary"}
            lines={3}
            className={excerptMuted ? styles.muted : styles.excerpt}
            aria-hidden="true"
          >
            {excerpt}
          </Text>
        )}
      </div>
      {onCancel && (
        <NativeGlassButton
          symbol="close"
          size="composer"
          label={cancelLabel ?? title}
          hint={cancelHint}
          disabled={disabled}
          onPress={onCancel}
        />
      )}
    </div>
  );
}
