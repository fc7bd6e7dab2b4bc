import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./focusRows.module.css";

/** Stands where a deleted message would lead a focus view, or be previewed. */
export function UnavailableOrigin() {
  const { strings } = useAppLanguage();
  return (
    <Text
      as="p"
      variant="callout"
      color="textSecondary"
      align="center"
      cap={2}
      className={styles.unavailable}
    >
      {strings.originalUnavailable}
    </Text>
  );
}
