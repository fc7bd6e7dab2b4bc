/*
 * Draws a pressable line with the latest reply's excerpt, when there is one, and the reply count.
 * The same flattened excerpt goes into the visible text and the spoken label, so the two agree.
 * Without a handler the line stays visible but is disabled.
 */
import { classes } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { MEDIA_SEPARATOR, onOneLine } from "@/message/mediaLabels";
import { formatReplyCount, replySummaryLabel } from "@/message/wording";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ReplySummary.module.css";

/**
 * No `top`, so the press area does not grow upwards into the bubble that the line stands under.
 */
const SLOP = { right: 8, bottom: 8, left: 8 };

interface ReplySummaryProps {
  count: number;
  /** Of the latest reply. */
  excerpt?: string | null;
  isOwn: boolean;
  centered?: boolean;
  onPress?: () => void;
}

/** The line under a bubble that leads to its replies. */
export function ReplySummary({ count, excerpt, isOwn, centered = false, onPress }: ReplySummaryProps) {
  const { strings } = useAppLanguage();
  // When this is empty, both the excerpt and the separator before the count are left out, so no
  // separator leads the line.
  const latest = onOneLine(excerpt);
  return (
    <div className={classes(styles.frame, isOwn && styles.own, centered && styles.centered)}>
      <Pressable
        className={styles.button}
        label={replySummaryLabel(count, latest, strings)}
        hint={strings.repliesHint}
        hitSlop={SLOP}
        disabled={!onPress}
        onPress={() => onPress?.()}
        testID="reply-summary"
      >
        <span className={styles.elbow} />
        <span className={styles.line}>
          {latest && <span className={styles.excerpt}>{latest}</span>}
          <span className={styles.count}>
            {latest && <span>{MEDIA_SEPARATOR}</span>}
            <b>{formatReplyCount(count, strings)}</b>
          </span>
        </span>
      </Pressable>
    </div>
  );
}
