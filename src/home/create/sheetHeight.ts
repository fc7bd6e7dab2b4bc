import { size, spacing } from "@/design/theme/tokens";

const HEADER = 64;
const FOOTER = 52;
const LEAST_NOTE = 96;

interface Room {
  windowHeight: number;
  top: number;
  bottom: number;
  keyboardHeight: number;
}

/** The height at which the sheet opens: its note is as tall as a keyboard would leave room for. */
export function openingHeight({ windowHeight, top, bottom, keyboardHeight }: Room): number {
  const share = (fraction: number) => Math.round(fraction * windowHeight);
  const keyboardReserve = Math.max(keyboardHeight, share(0.41));
  const topGap = top + Math.round(0.1 * (windowHeight - top));
  const aroundNote = HEADER + spacing.lg + size.touchMin + 2 * spacing.sm + FOOTER;
  const free = windowHeight - keyboardReserve - topGap - (aroundNote + spacing.xs + spacing.sm);
  const note = Math.min(share(0.355), Math.max(LEAST_NOTE, free));
  return Math.min(share(0.9), Math.round(aroundNote + note + spacing.xl + bottom));
}
