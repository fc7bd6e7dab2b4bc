/*
 * Draws a given label as centred small text; the caller works out the wording and whether a
 * separator is due.
 */
import { Text } from "@/design/Text";
import styles from "./TimelineSeparator.module.css";

/** The date or time between two messages. */
export function TimelineSeparator({ label }: { label: string }) {
  return (
    <Text
      variant="footnote"
      color="textSecondary"
      align="center"
      className={styles.label}
      testID="timeline-separator"
    >
      <span className="backed">{label}</span>
    </Text>
  );
}
