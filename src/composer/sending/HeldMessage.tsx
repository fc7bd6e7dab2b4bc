import { Text } from "@/design/Text";
import { useWebTexts } from "@/strings/useAppLanguage";
import { importTexts } from "@/strings/web/import";
import styles from "./HeldMessage.module.css";

/** What was sent, as long as it waits for its files. The field is free for the next message. */
export function HeldMessage({ text }: { text: string }) {
  const { sentOnceSaved } = useWebTexts(importTexts);
  return (
    <div className={styles.held} role="status" data-testid="held-message">
      {text && (
        <Text variant="callout" lines={2}>
          {text}
        </Text>
      )}
      <Text variant="caption" color="textSecondary">
        {sentOnceSaved}
      </Text>
    </div>
  );
}
