/*
 * Draws still pictures of a chat: bubbles, quotes, a composer, a caption field and a photo.
 * Nothing here sends or edits; what looks typed is a prop, shown through `Typing`. Only the
 * composer reads the app's language, for its placeholder, while the other texts come from the
 * caller.
 */
import type { ReactNode } from "react";
import { FieldHint } from "@/composer/pill/FieldHint";
import { classes } from "@/design/css";
import { Icon } from "@/design/icons/Icon";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./chatMocks.module.css";

interface BubbleProps {
  own?: boolean;
  small?: boolean;
  muted?: boolean;
  time?: string;
  /**
   * The type admits only percentages such as "80%", so a bubble scales with its container. Left
   * out, it sets no inline limit.
   */
  maxWidth?: `${number}%`;
  children: ReactNode;
}

export function Bubble({ own = true, small = false, muted = false, time, maxWidth, children }: BubbleProps) {
  // `small` adds its own class and also picks the text size, so exactly one of the two text
  // classes is present. An absent or empty `time` draws no line under the content.
  return (
    <div
      className={classes(
        styles.bubble,
        own && styles.own,
        small && styles.small,
        muted && styles.muted,
        small ? "text-footnote" : "text-callout",
      )}
      style={{ maxWidth }}
    >
      {children}
      {time && (
        <Text variant="caption" align="end" className={styles.quiet}>
          {time}
        </Text>
      )}
    </div>
  );
}

export function Quote({ text }: { text: string }) {
  // Kept to one line, so a long quote can't make the bubble around it taller.
  return (
    <Text variant="caption" lines={1} className={classes(styles.quote, styles.quiet)}>
      {text}
    </Text>
  );
}

/** Text that is still being typed. The cursor is drawn, because few fonts have a glyph for it. */
export function Typing({ text }: { text: string }) {
  return <span className={styles.typing}>{text}</span>;
}

export function IconDisc({ name }: { name: ControlIconName }) {
  return (
    <span className={styles.disc}>
      <NativeControlIcon name={name} size={20} />
    </span>
  );
}

export function ComposerMock({ draft }: { draft?: string }) {
  const { strings } = useAppLanguage();
  // The draft decides three things together: the text colour, typed text or placeholder, and
  // whether the send button looks idle. An empty draft counts as none, so the placeholder shows
  // and the button is idle.
  return (
    <div className={styles.composer}>
      <span className={styles.disc}>
        <Icon name="plus" size={20} />
      </span>
      <div className={styles.field}>
        <Text variant="callout" lines={1} color={draft ? "textPrimary" : "textSecondary"}>
          {draft ? <Typing text={draft} /> : <FieldHint text={strings.messagePlaceholder} />}
        </Text>
      </div>
      <span className={classes(styles.disc, styles.send, !draft && styles.idle)}>
        <Icon name="send" size={20} />
      </span>
    </div>
  );
}

export function CaptionFieldMock({ label, text }: { label: string; text: string }) {
  // Shares the composer's field class and adds one of its own, so a change to `field` affects both
  // mock-ups.
  return (
    <div className={classes(styles.field, styles.caption)}>
      <Text variant="caption" color="textSecondary">
        {label}
      </Text>
      <Text variant="callout">
        <Typing text={text} />
      </Text>
    </div>
  );
}

/** A pictogram of a landscape photo: the ground, a window and the sun. */
export function PhotoMock({ width, height }: { width: number; height: number }) {
  // The radius follows the height, and the centre is moved in by one radius, so that the edges
  // stand at fixed shares of the picture. At 200 by 100 the radius is 11 and the centre 161, 31:
  // the right edge lies at 172, which is 86% of the width, and the top edge at 20.
  const sun = height * 0.11;
  // The view box equals the drawn size, so the computed numbers and the percentages share one
  // scale.
  return (
    <svg
      className={styles.photo}
      width={width}
      height={height}
      viewBox={`0 0 ${width} ${height}`}
      aria-hidden
    >
      <rect className={styles.ground} y="70%" width="100%" height="30%" />
      <rect className={styles.framed} x="10%" y="15%" width="28%" height="45%" rx={3} />
      <circle
        className={classes(styles.framed, styles.sun)}
        cx={width * 0.86 - sun}
        cy={height * 0.2 + sun}
        r={sun}
      />
    </svg>
  );
}
