/*
 * Draws a button as an icon in a circle, or with visible text beside the icon, and passes its
 * press on.
 */
import { classes } from "../css";
import { feelTap } from "../haptics";
import { Icon, type IconName } from "../icons/Icon";
import { Pressable } from "../Pressable";
import { Text } from "../Text";
import { type ControlSize, controlMetrics } from "./controlSize";
import styles from "./Fab.module.css";

interface FabProps {
  /** Shown beside the icon; without it the button is a circle. */
  label?: string;
  /**
   * Required even when `label` is visible, because this alone is the name that `Pressable` gets.
   */
  accessibilityLabel: string;
  onPress: () => void;
  testID?: string;
  icon?: IconName;
  disabled?: boolean;
  /**
   * Sets only the glyph here: 22 for "regular", `size.icon.md` for "composer".
   */
  size?: ControlSize;
  className?: string;
}

/** The floating button of a screen's primary action. */
export function Fab({
  label,
  accessibilityLabel,
  onPress,
  testID,
  icon = "plus",
  disabled = false,
  size = "regular",
  className,
}: FabProps) {
  return (
    <Pressable
      label={accessibilityLabel}
      disabled={disabled}
      testID={testID}
      className={classes(styles.fab, label && styles.labelled, className)}
      onPress={() => {
        // The haptic tick goes first, so a slow or failing `onPress` can't hold it back.
        feelTap();
        onPress();
      }}
    >
      <Icon name={icon} size={controlMetrics(size).glyph} />
      {label && (
        <Text variant="headline" lines={1}>
          {label}
        </Text>
      )}
    </Pressable>
  );
}
