/*
 * Draws a caption inside a cloud whose outline is computed from the laid-out size of the span that
 * holds the text. A first draw has no size yet, so the whole badge stays transparent until the
 * measurement arrives and the path can be drawn. Screen readers and the Tab key pass it by.
 */
import { classes } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import styles from "./CaptionThought.module.css";
import { CLOUD_BUMP, cloudPath } from "./cloudPath";
import { useLaidOutSize } from "./useLaidOutSize";

/** How far the cloud rises above its message. */
export const CAPTION_THOUGHT_RISE = 18;
/**
 * Has to hold the three circles: the lowest has its centre at 19 and a radius of 2, so it ends at
 * 21.
 */
export const THOUGHT_TAIL_HEIGHT = 22;

/**
 * The bumps take their depth from the padding, so the text keeps its spacing inside them.
 */
const PADDING = `${CLOUD_BUMP + spacing.xs}px ${CLOUD_BUMP + spacing.sm}px`;

interface CaptionThoughtProps {
  text: string;
  own: boolean;
  maxWidth: number;
  /**
   * Without it the press is disabled, but the cloud is drawn all the same.
   */
  onPress?: () => void;
}

/** The captions of a message's attachments, in a small cloud with a trail of circles. */
export function CaptionThought({ text, own, maxWidth, onPress }: CaptionThoughtProps) {
  const [size, ref] = useLaidOutSize();
  return (
    <Pressable
      aria-hidden="true"
      tabIndex={-1}
      className={classes(styles.badge, own && styles.own)}
      style={{ opacity: size ? undefined : 0 }}
      hitSlop={spacing.sm}
      disabled={!onPress}
      onPress={onPress}
      testID="attachment-caption-badge"
    >
      <span ref={ref} className={styles.cloud} style={{ maxWidth, padding: PADDING }}>
        <svg aria-hidden="true" className={styles.outline}>
          {size && <path d={cloudPath(size.width, size.height)} />}
        </svg>
        <Text variant="caption" color="textPrimary" cap={1.4} lines={2} className={styles.text}>
          {text}
        </Text>
      </span>
      <svg
        aria-hidden="true"
        className={styles.trail}
        width={24}
        height={THOUGHT_TAIL_HEIGHT}
        data-testid="attachment-caption-badge-trail"
      >
        <circle cx={17} cy={5} r={4.5} />
        <circle cx={10} cy={13} r={3.2} />
        <circle cx={5} cy={19} r={2} />
      </svg>
    </Pressable>
  );
}
