import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { RETRY_LABEL } from "@/strings/recovery";
import { errorDetail } from "./describe";
import styles from "./RecoverySurface.module.css";

interface RecoverySurfaceProps {
  title: string;
  body: string;
  onRetry?: () => void;
  retryLabel?: string;
  error?: unknown;
}

// What had the focus is gone; from the title a screen reader reads on, and Tab reaches the button.
const takeFocus = (title: HTMLElement | null) => title?.focus();

/** The one screen for whatever stops the app: what happened, that nothing is lost, and what to do. */
export function RecoverySurface({
  title,
  body,
  onRetry,
  retryLabel = RETRY_LABEL,
  error,
}: RecoverySurfaceProps) {
  const detail = errorDetail(error);
  return (
    <main className={styles.surface} data-testid="recovery-surface">
      <div className={styles.column}>
        <Text as="h1" variant="title" color="textPrimary" tabIndex={-1} ref={takeFocus}>
          {title}
        </Text>
        <Text as="p" color="textSecondary" aria-live="polite">
          {body}
        </Text>
        {onRetry && (
          <Pressable className={styles.retry} onPress={() => onRetry()}>
            <Text variant="headline" color="accent">
              {retryLabel}
            </Text>
          </Pressable>
        )}
        {detail && (
          <Text as="p" variant="caption" color="textSecondary" selectable testID="recovery-detail">
            {detail}
          </Text>
        )}
      </div>
    </main>
  );
}
