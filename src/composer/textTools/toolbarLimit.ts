import type { Theme } from "@/design/theme/theme";

interface ToolbarRoom {
  windowHeight: number;
  keyboardHeight: number;
  insets: { top: number; bottom: number };
  fontScale: number;
  composerHeight: number;
}

const LEAST_HEADER_HEIGHT = 56;

/** The height that the selection toolbar may take between the header and the composer: two rows at least. */
export function toolbarMaxHeight({ type, spacing, size }: Theme, room: ToolbarRoom): number {
  const { windowHeight, keyboardHeight, insets, fontScale, composerHeight } = room;
  const header = Math.max(
    LEAST_HEADER_HEIGHT,
    type.headline.lineHeight * Math.min(fontScale, 2) + spacing.lg,
  );
  const taken = keyboardHeight + insets.top + insets.bottom + header + composerHeight + spacing.lg;
  return Math.max(2 * size.touchMin, windowHeight - taken);
}
