/*
 * Draws one row of a card: an icon tile, a title with an optional second line, and an ending. The
 * presence of `onPress` decides how the row behaves: with it the row can be pressed and ends in a
 * chevron, without it the row is disabled and both its hint and its ending say "soon".
 */
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import type { ColorRole } from "@/design/theme/colorRoles";
import { CardTile } from "@/storage/panel/cardParts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ProfileHome.module.css";

interface DestinationRowProps {
  icon: ControlIconName;
  /**
   * The icon's colour comes first, then the colour of the tile behind it.
   */
  tint: [color: ColorRole, ground: ColorRole];
  title: string;
  /**
   * Also joins the spoken label after a full stop, so the title "Files" with "Two folders" reads
   * "Files. Two folders".
   */
  subtitle?: string;
  /** Without it the row announces something that is still to come. */
  onPress?(): void;
  testID: string;
}

export function DestinationRow({
  icon,
  tint: [color, ground],
  title,
  subtitle,
  onPress,
  testID,
}: DestinationRowProps) {
  const { strings } = useAppLanguage();
  return (
    <Pressable
      label={subtitle ? `${title}. ${subtitle}` : title}
      hint={onPress ? undefined : strings.homeSoon}
      disabled={!onPress}
      feedback="fill"
      className={styles.row}
      testID={testID}
      onPress={onPress}
    >
      <CardTile icon={icon} color={color} ground={ground} />
      <span className={styles.words}>
        <Text>{title}</Text>
        {subtitle && (
          <Text variant="footnote" color="textSecondary">
            {subtitle}
          </Text>
        )}
      </span>
      {onPress ? (
        <span className={styles.chevron}>
          <NativeControlIcon name="chevronBack" size={14} />
        </span>
      ) : (
        <Text variant="caption" color="textSecondary">
          {strings.homeSoon}
        </Text>
      )}
    </Pressable>
  );
}
