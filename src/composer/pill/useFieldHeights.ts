/*
 * Turns the mirror's line count into the field's minimum and maximum height, and follows changes
 * of font scale, window height and theme.
 */
import type { TextStyleName } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { useStore } from "@/lib/useStore";
import { fontScale, frameSize } from "@/platform/window";
import {
  composerInputHeights,
  composerLinesFloor,
  fontFactor,
  getComposerMaxInputHeight,
  getComposerRetractedInputHeight,
  getEditBubbleInputHeight,
} from "../inputHeights";

interface FieldShape {
  visualLines: number;
  textStyle: TextStyleName;
  dismissed: boolean;
  editBubble: boolean;
}

/** The heights between which a field that isn't expanded follows its text; beyond them it scrolls. */
export function useFieldHeights({ visualLines, textStyle, dismissed, editBubble }: FieldShape) {
  const scale = useStore(fontScale);
  const windowHeight = useStore(frameSize, ({ height }) => height);
  // Comes from the style in use, so a line of large emoji counts with its own height instead of
  // that of body text.
  const lineHeight = useTheme().type[textStyle].lineHeight * fontFactor(scale);
  const compactCap = dismissed ? getComposerRetractedInputHeight(scale) : getComposerMaxInputHeight(scale);
  // An edit bubble takes its cap from the window's height, so `dismissed` has no effect on it. The
  // same cap limits the floor and becomes maxHeight; FieldArea compares the two to see whether the
  // text still fits.
  const cap = editBubble
    ? getEditBubbleInputHeight(Number.POSITIVE_INFINITY, scale, windowHeight)
    : compactCap;
  const floor = composerInputHeights.minimum;
  return { minHeight: composerLinesFloor({ visualLines, lineHeight, cap, floor }), maxHeight: cap };
}
