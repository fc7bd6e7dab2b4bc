import type { HTMLAttributes, Ref } from "react";
import { classes, css, type StyleFragment } from "../css";
import { isTinted } from "../theme/tinted";
import { useTheme } from "../theme/useTheme";
import styles from "./MorphGlassPill.module.css";

export interface MorphGlassPillProps extends Omit<HTMLAttributes<HTMLDivElement>, "style"> {
  /** Its `borderRadius` replaces the default of 26; a background or a shadow in it has no effect. */
  style?: StyleFragment;
  /** Corners between straight edges, in place of round ends. */
  card?: boolean;
  tint?: string;
  /** The pill holds controls, so the tinted style fills it with the accent. */
  control?: boolean;
  testID?: string;
  ref?: Ref<HTMLDivElement>;
}

/** Groups controls or content into a floating pill or card. */
export function MorphGlassPill({
  style,
  card = false,
  tint,
  control = false,
  testID,
  className,
  ...rest
}: MorphGlassPillProps) {
  const theme = useTheme();
  const onAccent = !tint && control && isTinted(theme);
  const backgroundColor = tint || (onAccent ? theme.colors.accentFill : theme.colors.surfaceElevated);
  return (
    <div
      data-testid={testID}
      {...rest}
      className={classes(
        styles.pill,
        card && styles.card,
        card && "continuous-corners",
        onAccent && styles.onAccent,
        className,
      )}
      style={css(style, { backgroundColor, boxShadow: theme.elevation.float })}
    />
  );
}
