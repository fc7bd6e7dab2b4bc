import type { Theme } from "@/design/theme/theme";

const MIN_INPUT_HEIGHT = 44;
/** Above and below the text together. */
const VERTICAL_PADDING = 22;
/** Of the body style, whatever text size the person chose. */
const BASE_LINE_HEIGHT = 22;
const COMPACT_MAX_LINES = 4;
const EDIT_BUBBLE_MAX_LINES = 14;
const EDIT_BUBBLE_WINDOW_SHARE = 0.42;
const MIRROR_MAX_CHARS = 1200;

export const EXPAND_AT_VISUAL_LINES = 5;

/** The factor by which the system's font scale enlarges the field. */
export const fontFactor = (fontScale: number): number => Math.min(Math.max(fontScale, 1), 2);

const heightOfLines = (lines: number, lineHeight: number) =>
  Math.round(VERTICAL_PADDING + lineHeight * Math.max(1, lines));

const heightOfBaseLines = (lines: number, fontScale: number) =>
  heightOfLines(lines, BASE_LINE_HEIGHT * fontFactor(fontScale));

export function getComposerMaxInputHeight(fontScale: number): number {
  return heightOfBaseLines(COMPACT_MAX_LINES, fontScale);
}

export function getComposerRetractedInputHeight(fontScale: number): number {
  return Math.max(MIN_INPUT_HEIGHT, heightOfBaseLines(1, fontScale));
}

export const composerInputHeights = { minimum: MIN_INPUT_HEIGHT, maximum: getComposerMaxInputHeight(1) };

export function getEditBubbleInputHeight(
  visualLines: number,
  fontScale: number,
  windowHeight: number,
): number {
  const cap = Math.min(
    Math.round(EDIT_BUBBLE_WINDOW_SHARE * windowHeight),
    heightOfBaseLines(EDIT_BUBBLE_MAX_LINES, fontScale),
  );
  return Math.max(MIN_INPUT_HEIGHT, Math.min(heightOfBaseLines(visualLines, fontScale), cap));
}

/** The least height of a field with so many lines: what they need, between the floor and the cap. */
export function composerLinesFloor(field: {
  visualLines: number;
  lineHeight: number;
  cap: number;
  floor: number;
}): number {
  return Math.max(field.floor, Math.min(field.cap, heightOfLines(field.visualLines, field.lineHeight)));
}

/** The height of an idle compact composer. */
export function getComposerRestingHeight({ spacing }: Pick<Theme, "spacing">, bottomInset: number): number {
  return spacing.sm + MIN_INPUT_HEIGHT + Math.max(bottomInset, spacing.sm);
}

/** What the hidden copy lays out to count lines: the beginning is enough, and an empty last line counts. */
export function composerMirrorText(text: string): string {
  const measured = text.slice(0, MIRROR_MAX_CHARS);
  return measured === "" || measured.endsWith("\n") ? `${measured}\u200b` : measured;
}
