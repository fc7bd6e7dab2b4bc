/*
 * Renders one pressable tile: an icon above a label of at most two lines.
 */
import { classes } from "@/design/css";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import styles from "./PanelTile.module.css";

export interface PanelTileProps {
  testID: string;
  label: string;
  icon: ControlIconName;
  onPress(): void;
  danger?: boolean;
}

/**
 * The rest props carry testID, label and onPress to Pressable, while icon and danger stay here:
 * one picks the glyph, the other adds a class.
 */
export function PanelTile({ icon, danger, ...button }: PanelTileProps) {
  return (
    <Pressable {...button} className={classes(styles.tile, danger && styles.danger)}>
      <span className={styles.face}>
        <NativeControlIcon name={icon} size={32} />
      </span>
      <Text variant="footnote" lines={2} cap={1.4} align="center">
        {button.label}
      </Text>
    </Pressable>
  );
}
