/*
 * Draws a banner's card and keeps no state of its own: a disc with an icon, the text, and the
 * buttons that its props allow. Time, swipes, focus and announcements are left to `UndoFeedback`,
 * which passes in `expanded` and the callbacks and reaches the card through `ref`. The offer to
 * undo stands beside the text at first, and moves into a row with Close once the banner is
 * expanded. Without that row another Close button is drawn, wired to `onEscape`.
 */
import type { Ref } from "react";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ActivityIndicator } from "../controls/ActivityIndicator";
import { classes, css } from "../css";
import { Icon, type IconName } from "../icons/Icon";
import { NativeControlIcon } from "../icons/NativeControlIcon";
import { Pressable } from "../Pressable";
import { Text } from "../Text";
import { withAlpha } from "../theme/color";
import { isTinted } from "../theme/tinted";
import { useTheme } from "../theme/useTheme";
import styles from "./UndoFeedback.module.css";

/**
 * Shared by the props of `UndoFeedback` and by `Banner`, which swaps `undo` for one that carries
 * its own `onPress`.
 */
export interface BannerContent {
  text: string;
  /** "check" also marks a success. */
  icon?: IconName;
  /** The line limit until the banner is expanded; 0 for none. */
  numberOfLines?: number;
  /** The offer to undo: the name and the hint of its buttons, and their words when those aren't "Undo". */
  undo?: { label: string; hint: string; title?: string };
  /** Makes the banner busy, and names its activity indicator. */
  busyLabel?: string;
}

interface BannerCardProps extends BannerContent {
  expanded: boolean;
  onUndo: () => void;
  onClose: () => void;
  /** The way out for those who can't swipe, while no Close button shows. */
  onEscape: () => void;
  /**
   * Must reach the outer element: `UndoFeedback` listens there for drags and focus, and the card's
   * height is read from it.
   */
  ref: Ref<HTMLDivElement>;
}

export function BannerCard({
  text,
  icon,
  numberOfLines = 2,
  undo,
  busyLabel,
  expanded,
  onUndo,
  onClose,
  onEscape,
  ref,
}: BannerCardProps) {
  const theme = useTheme();
  const { strings } = useAppLanguage();
  const tinted = isTinted(theme);
  // Busy wins over an undo, so the button goes while a `busyLabel` is set. The check is against
  // `undefined`: an empty label counts as busy too, as it does in `UndoFeedback`.
  const offer = busyLabel === undefined && undo ? { label: undo.label, hint: undo.hint } : undefined;
  // Only the visible words; the button's name stays `undo.label`. A title also changes the default
  // icon: without an `icon`, the disc then shows "info" instead of "undo".
  const offerTitle = undo?.title ?? strings.undo;
  const onAccent = theme.colors.textOnAccent;
  return (
    <div
      ref={ref}
      className={classes(styles.card, tinted && styles.tinted)}
      style={css(tinted && { "--disc": withAlpha(onAccent, 0.22), "--outline": withAlpha(onAccent, 0.7) })}
      data-testid="undo-feedback"
    >
      <div className={styles.main}>
        <span className={styles.disc}>
          {icon ? (
            <Icon name={icon} size={18} />
          ) : (
            <NativeControlIcon name={undo && !undo.title ? "undo" : "info"} size={16} />
          )}
        </span>
        <Text variant="callout" cap={2} lines={expanded ? undefined : numberOfLines} className={styles.text}>
          {text}
        </Text>
        {offer && !expanded && (
          <Pressable {...offer} className={styles.trailingUndo} onPress={onUndo}>
            {offerTitle}
          </Pressable>
        )}
        {busyLabel !== undefined && (
          <span className={styles.busy}>
            <ActivityIndicator label={busyLabel} />
          </span>
        )}
      </div>
      {offer && expanded ? (
        <div className={styles.actions} data-testid="undo-feedback-actions">
          <Pressable {...offer} className={styles.undo} onPress={onUndo}>
            {offerTitle}
          </Pressable>
          <Pressable label={strings.close} className={styles.close} onPress={onClose}>
            {strings.close}
          </Pressable>
        </div>
      ) : (
        <Pressable label={strings.close} className={styles.escape} onPress={onEscape}>
          {strings.close}
        </Pressable>
      )}
      <div aria-hidden className={styles.handle} data-testid="undo-feedback-handle" />
    </div>
  );
}
