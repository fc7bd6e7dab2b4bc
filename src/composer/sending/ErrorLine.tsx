import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import type { ComposerMode } from "@/drafts/types";
import { useAppLanguage, useWebStrings } from "@/strings/useAppLanguage";
import { type ComposerErrorKind, errorText } from "./composerError";
import styles from "./ErrorLine.module.css";

const ACTION_SLOP = { top: 14, bottom: 14, left: 4, right: 4 };

interface ErrorLineProps {
  error: ComposerErrorKind | null;
  /** The link that the person may drop; null inside a focus, which keeps its own. */
  link: Extract<ComposerMode, "reply" | "continue"> | null;
  onSendWithoutLink(): void;
  draftNotSaved: boolean;
}

/** What went wrong, below the pill. The region is always there, or screen readers would miss its first text. */
export function ErrorLine({ error, link, onSendWithoutLink, draftNotSaved }: ErrorLineProps) {
  const language = useAppLanguage();
  const { strings } = language;
  const webStrings = useWebStrings();
  return (
    <div className={styles.region} aria-live="polite" data-testid="composer-error">
      {error && (
        <div className={styles.line}>
          <Text variant="footnote">{errorText(error, language)}</Text>
          {error === `${link}-unavailable` && (
            <Pressable className={styles.action} hitSlop={ACTION_SLOP} onPress={onSendWithoutLink}>
              {link === "reply" ? strings.sendWithoutReply : strings.sendAsNewThought}
            </Pressable>
          )}
        </div>
      )}
      {draftNotSaved && (
        <Text variant="footnote" className={styles.line}>
          {webStrings.draftNotSaved}
        </Text>
      )}
    </div>
  );
}
