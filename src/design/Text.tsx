import type { HTMLAttributes, Ref } from "react";
import { classes, css, type StyleFragment } from "./css";
import type { ColorRole } from "./theme/colorRoles";
import type { TextStyleName } from "./theme/tokens";

export interface TextProps extends Omit<HTMLAttributes<HTMLElement>, "color" | "style"> {
  variant?: TextStyleName;
  /** The surrounding colour when absent, which is `textPrimary` unless something set another. */
  color?: ColorRole;
  /** The largest factor by which the system's font scale may enlarge the text. */
  cap?: number;
  /** Ends the text with an ellipsis after so many lines. */
  lines?: number;
  align?: "start" | "center" | "end";
  selectable?: boolean;
  as?: "span" | "p" | "div" | "h1" | "h2" | "h3" | "li" | "time";
  style?: StyleFragment;
  testID?: string;
  ref?: Ref<HTMLElement>;
}

/** Text in one of the theme's styles. It reads custom properties only, so a change of theme doesn't redraw it. */
export function Text({
  variant = "body",
  color,
  cap,
  lines,
  align,
  selectable,
  as = "span",
  className,
  style,
  testID,
  ...rest
}: TextProps) {
  // All these tags take the same attributes.
  const Tag = as as "span";
  const clamped = lines !== undefined && lines > 1;
  return (
    <Tag
      data-testid={testID}
      {...rest}
      className={classes(
        "text",
        `text-${variant}`,
        lines === 1 && "one-line",
        clamped && "clamp-lines",
        selectable && "selectable",
        className,
      )}
      style={css(
        {
          color: color && `var(--color-${color})`,
          textAlign: align,
          "--cap": cap,
          "--lines": clamped ? lines : undefined,
        },
        style,
      )}
    />
  );
}
