import { GlassBackground } from "../controls/GlassBackground";
import { type ControlIconName, NativeControlIcon } from "../icons/NativeControlIcon";
import { Pressable } from "../Pressable";
import { controlGlyphColor } from "../theme/tinted";
import { useTheme } from "../theme/useTheme";
import { MenuView } from "./MenuView";
import type { MenuAction } from "./menuAction";
import styles from "./NativeGlassMenu.module.css";

interface NativeGlassMenuProps {
  label: string;
  actions: readonly MenuAction[];
  onAction: (id: string) => void;
  appearance?: "glass" | "plain";
  icon?: ControlIconName;
  /** The button stands on a `MorphGlassPill` that holds controls. */
  inPill?: boolean;
  testID?: string;
}

/** A round button that opens an anchored menu. */
export function NativeGlassMenu({
  label,
  actions,
  onAction,
  appearance = "glass",
  icon = "more",
  inPill = false,
  testID,
}: NativeGlassMenuProps) {
  const theme = useTheme();
  // Under the tinted style its own plate is `accentFill` as a pill is, and no red is legible on that.
  const onPlate = inPill || appearance === "glass";
  const color = onPlate ? controlGlyphColor(theme, theme.colors.accent) : theme.colors.accent;
  return (
    <MenuView className={styles.trigger} actions={actions} onPressAction={onAction}>
      <Pressable label={label} aria-haspopup="menu" testID={testID} className={styles.button}>
        {appearance === "glass" && <GlassBackground radius={22} />}
        <span className={styles.glyph}>
          <NativeControlIcon name={icon} size={22} color={color} />
        </span>
      </Pressable>
    </MenuView>
  );
}
