import { useLayoutEffect, useRef } from "react";
import { Text, type TextProps } from "@/design/Text";

const LEAST_SCALE = 0.75;

function shrinkToFit(words: HTMLElement): void {
  words.style.fontSize = "";
  // A pixel to spare, because both widths are rounded.
  const share = ((words.parentElement?.clientWidth ?? 0) - 1) / words.offsetWidth;
  if (share < 1) words.style.fontSize = `${Math.max(LEAST_SCALE, share)}em`;
}

/** One line that shrinks to three quarters of its size before it is cut. Fitted each time that `width` changes. */
export function FittedLine({ children, width, ...text }: TextProps & { children: string; width: number }) {
  const words = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    if (words.current) shrinkToFit(words.current);
  }, [children, width]);
  return (
    <Text {...text} lines={1}>
      <span ref={words}>{children}</span>
    </Text>
  );
}
