/*
 * Turns a note's length and the state of its draft into a counter and the lines below it. Nothing
 * is stored here: the parent counts, decides the draft's state and does the discarding.
 */
import { lengthText, useLengthSaid } from "@/composer/useLengthSaid";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { MAX_MESSAGE_LENGTH, MESSAGE_LENGTH_WARNING } from "@/domain";
import { useAppLanguage, useWebStrings } from "@/strings/useAppLanguage";
import styles from "./NewConversationSheet.module.css";

interface NoteStatusProps {
  count: number;
  /**
   * "refused" shows as an alert, even beside the message for a note that is too long. "saved" and
   * "restored" give way to that message, and only "restored" brings the Discard button.
   */
  draft: "restored" | "saved" | "refused" | null;
  /**
   * Disables Discard but leaves it in its place.
   */
  locked: boolean;
  onDiscard: () => void;
}

/** The note's length and, under it, the one thing that is worth saying about it. */
export function NoteStatus({ count, draft, locked, onDiscard }: NoteStatusProps) {
  const { strings, tag } = useAppLanguage();
  const { draftNotSaved } = useWebStrings();
  useLengthSaid(count);
  // Exactly the maximum is still allowed. Above it, danger replaces calmColor, which has been the
  // accent since the count reached MESSAGE_LENGTH_WARNING.
  const tooLong = count > MAX_MESSAGE_LENGTH;
  const calmColor = count >= MESSAGE_LENGTH_WARNING ? "accentText" : "textSecondary";
  return (
    <div className={styles.status}>
      <Text
        variant="footnote"
        color={tooLong ? "danger" : calmColor}
        className={styles.counter}
        testID="new-conversation-counter"
      >
        {lengthText(count, tag)}
      </Text>
      {tooLong && (
        <Text variant="footnote" color="danger" testID="new-conversation-too-long">
          {strings.messageTooLong}
        </Text>
      )}
      {draft === "refused" && (
        <Text variant="footnote" color="danger" role="alert">
          {draftNotSaved}
        </Text>
      )}
      {!tooLong && draft && draft !== "refused" && (
        <div className={styles.draftLine}>
          <span>{draft === "restored" ? strings.newDraftRestored : strings.newDraftSaved}</span>
          {draft === "restored" && (
            <Pressable
              className={styles.discard}
              hitSlop={10}
              disabled={locked}
              testID="new-conversation-discard-draft"
              onPress={onDiscard}
            >
              {strings.newDraftDiscard}
            </Pressable>
          )}
        </div>
      )}
    </div>
  );
}
