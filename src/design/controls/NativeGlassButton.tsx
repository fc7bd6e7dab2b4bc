import type { Ref } from "react";
import { classes, css } from "../css";
import { feelTap } from "../haptics";
import { Icon } from "../icons/Icon";
import { type ControlIconName, NativeControlIcon } from "../icons/NativeControlIcon";
import { Pressable } from "../Pressable";
import { Text } from "../Text";
import type { ControlAppearance, ControlTone } from "../theme/tinted";
import { useTheme } from "../theme/useTheme";
import { useReduceMotion } from "../useReduceMotion";
import { buttonLook } from "./buttonLook";
import { type ControlSize, controlMetrics } from "./controlSize";
import { GlassBackground } from "./GlassBackground";
import styles from "./NativeGlassButton.module.css";

export type ButtonSymbol = ControlIconName | "back" | "plus" | "save" | "forward";

export interface NativeGlassButtonProps {
  symbol?: ButtonSymbol;
  /** Makes the button a pill that shows this text and no glyph. */
  title?: string;
  label: string;
  onPress: () => void;
  disabled?: boolean;
  testID?: string;
  appearance?: ControlAppearance;
  size?: ControlSize;
  hint?: string;
  /** For screen readers only; the button stays enabled. */
  busy?: boolean;
  value?: string;
  tone?: ControlTone;
  /** The button stands on a `MorphGlassPill` that holds controls. */
  inPill?: boolean;
  /** A glass plate without its shadow. */
  flat?: boolean;
  /** A smaller, bolder title. */
  compact?: boolean;
  className?: string;
  ref?: Ref<HTMLElement>;
}

function Glyph({ symbol, size }: { symbol: ButtonSymbol; size: number }) {
  if (symbol === "back" || symbol === "plus" || symbol === "save") {
    return <Icon name={symbol === "save" ? "check" : symbol} size={size} />;
  }
  return <NativeControlIcon name={symbol === "forward" ? "continue" : symbol} size={size} />;
}

/** The round icon button, or titled pill, of headers, toolbars, sheets and the composer. */
export function NativeGlassButton({
  symbol,
  title,
  label,
  onPress,
  disabled = false,
  testID,
  appearance = "glass",
  size = "regular",
  hint,
  busy = false,
  value,
  tone = "accent",
  inPill = false,
  flat = false,
  compact = false,
  className,
  ref,
}: NativeGlassButtonProps) {
  const theme = useTheme();
  const shrinks = !useReduceMotion() && size === "composer";
  const titled = Boolean(title);
  const look = buttonLook(theme, { appearance, tone, titled, inPill });
  const { diameter, glyph } = controlMetrics(size);
  return (
    <Pressable
      ref={ref}
      label={label}
      // A button has no value in ARIA, so it is read out before the hint.
      hint={[value, hint].filter(Boolean).join(". ") || undefined}
      aria-busy={busy}
      disabled={disabled}
      testID={testID}
      className={classes(
        styles.touchBox,
        !titled && styles.round,
        titled && !inPill && styles.onCard,
        shrinks && styles.shrinks,
        className,
      )}
      onPress={() => {
        feelTap();
        onPress();
      }}
    >
      <span
        className={classes(
          styles.body,
          titled ? styles.pill : styles.disc,
          styles[look.appearance],
          appearance === "glass" && look.appearance === "filled" && !inPill && !flat && styles.floats,
        )}
        style={css({ "--diameter": `${diameter}px`, color: theme.colors[look.foreground] })}
      >
        {look.appearance === "glass" && <GlassBackground radius={diameter / 2} flat={flat} />}
        {titled ? (
          <Text variant={compact ? "footnoteStrong" : "callout"}>{title}</Text>
        ) : (
          symbol && <Glyph symbol={symbol} size={glyph} />
        )}
      </span>
    </Pressable>
  );
}
