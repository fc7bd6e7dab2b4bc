import { Text, type TextProps } from "./Text";

interface AdaptiveNumericTextProps extends Omit<TextProps, "children" | "cap"> {
  value: string;
  /** The room that the caller has for it. It sets no size, but keeps the text on one line. */
  width?: number;
}

/** A count whose changes a screen reader says. Its digits have one width, so its neighbours hold still. */
export function AdaptiveNumericText({ value, width, lines = 2, style, ...text }: AdaptiveNumericTextProps) {
  return (
    <Text
      {...text}
      aria-live="polite"
      aria-atomic
      cap={2}
      lines={width === undefined ? lines : 1}
      style={{ fontVariantNumeric: "tabular-nums", ...style }}
    >
      {value}
    </Text>
  );
}
