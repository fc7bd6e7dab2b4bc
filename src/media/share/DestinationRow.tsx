/*
 * Draws one conversation as a pressable row with a badge of initials, its title and, if there is
 * one, a line of preview. Title and preview are also joined into the label for a screen reader, so
 * what is heard matches what is seen. The row keeps no state: the caller says whether it is busy
 * or disabled.
 */
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { conversationInitials, setApart } from "@/domain";
import type { ConversationRowVM } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./DestinationRow.module.css";
import { destinationTitle } from "./destinations";

interface DestinationRowProps {
  conversation: ConversationRowVM;
  /** What a press does, for a screen reader. */
  hint: string;
  /**
   * Only shows the spinner and marks the row as busy. It doesn't block presses; `disabled` does
   * that.
   */
  busy?: boolean;
  disabled: boolean;
  onPress(): void;
}

/** A conversation that something can be moved or sent to. */
export function DestinationRow({ conversation, hint, busy = false, disabled, onPress }: DestinationRowProps) {
  const { strings } = useAppLanguage();
  const { preview, previewKind } = conversation;
  const title = destinationTitle(conversation, strings.untitled);
  // A draft is marked by a word before its text. Without a preview the space after that word is
  // trimmed off. Any other conversation without a preview gets no second line, and its label is
  // the title alone.
  const detail =
    previewKind === "draft"
      ? `${setApart(`${strings.draft}:`, preview ?? "")} ${preview ?? ""}`.trimEnd()
      : preview;
  return (
    <Pressable
      feedback="fill"
      className={styles.row}
      label={detail ? `${title}, ${detail}` : title}
      hint={hint}
      aria-busy={busy}
      disabled={disabled}
      onPress={onPress}
      testID="destination-row"
    >
      <span className={styles.badge}>{conversationInitials(conversation.title)}</span>
      <span className={styles.words}>
        <Text dir="auto" lines={1} cap={2}>
          {title}
        </Text>
        {detail && (
          <Text dir="auto" variant="excerpt" color="textSecondary" lines={1} cap={2}>
            {detail}
          </Text>
        )}
      </span>
      {busy && <ActivityIndicator label={title} />}
    </Pressable>
  );
}
