/*
 * Tells, in the app's language, that the conversation is unavailable, as a centred paragraph whose
 * text can be selected.
 */
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ConversationScreen.module.css";

export function MissingConversation() {
  const { strings } = useAppLanguage();
  return (
    <Text as="p" color="textSecondary" align="center" selectable className={styles.missing}>
      {strings.conversationUnavailable}
    </Text>
  );
}
