import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ComposerDock.module.css";

/** Invites the very first message, on a line above the composer. */
export function FirstChatCoach({ visible }: { visible: boolean }) {
  const { strings } = useAppLanguage();
  if (!visible) return null;
  return (
    <Text as="p" variant="callout" color="textSecondary" align="center" cap={1.4} className={styles.coach}>
      {strings.introCoachFirst}
    </Text>
  );
}
