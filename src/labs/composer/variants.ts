/**
 * Defines the ladder of variants and the text of their report. A title's position is its step,
 * which gives the id and switches on features by threshold, so inserting a title shifts the ids
 * and features of those after it.
 */
const TITLES = [
  "Bare native multiline",
  "Controlled multiline",
  "Explicit newline contract",
  "Orvelline typography",
  "Minimum height only",
  "Minimum + maximum height",
  "Internal scroll",
  "Composer wrapper",
  "Test ComposerSession",
  "Conversation dock",
  "Keyboard controller",
  "Production height loop",
];

/**
 * Both bounds serve twice: as styles of the field from steps 4 and 5 on, and as the limits of the
 * height loop.
 */
export const MIN_HEIGHT = 44;
export const MAX_HEIGHT = 110;

/** Each variant adds one step from a bare field to the composer's. */
export const COMPOSER_LAB_VARIANTS = TITLES.map((title, step) => ({
  id: `V${step}`,
  title,
  controlled: step >= 1,
  namesReturnKey: step >= 2,
  typography: step >= 3,
  minHeight: step >= 4 ? MIN_HEIGHT : undefined,
  maxHeight: step >= 5 ? MAX_HEIGHT : undefined,
  scrollEnabled: step >= 5 ? step >= 6 : undefined,
  wrapper: step >= 7,
  usesSession: step >= 8,
  dock: step >= 9,
  keyboardSpacer: step === 10,
  heightLoop: step === 11,
}));

/**
 * Not everything adds up along the ladder. The keyboard spacer belongs to V10 alone and the height
 * loop to V11 alone. Scrolling has three states: unset up to V4, off in V5, on from V6.
 */
export type ComposerLabVariant = (typeof COMPOSER_LAB_VARIANTS)[number];

/**
 * Counts the breaks, not the lines: "A\nB" gives 1 and an empty text 0.
 */
export const countNewlines = (text: string): number => text.split("\n").length - 1;

/** Sizes and counts only: never the typed text. */
export interface ComposerLabMeasures {
  variant: string;
  textLength: number;
  newlineCount: number;
  contentWidth: number;
  contentHeight: number;
  layoutWidth: number;
  layoutHeight: number;
  fontScale: number;
  scrollEnabled: boolean | undefined;
  minHeight?: number;
  maxHeight?: number;
  explicitHeight?: number;
  keyboardVisible: boolean;
}

/**
 * Only undefined is replaced by "unset" or "none", so a scrollEnabled of false is still printed as
 * false.
 */
export function formatComposerLabDiagnostics(measures: ComposerLabMeasures): string {
  return [
    `[ComposerLab ${measures.variant}]`,
    `textLength=${measures.textLength}`,
    `newlineCount=${measures.newlineCount}`,
    `contentSizeWidth=${measures.contentWidth}`,
    `contentSizeHeight=${measures.contentHeight}`,
    `layoutWidth=${measures.layoutWidth}`,
    `layoutHeight=${measures.layoutHeight}`,
    `fontScale=${measures.fontScale}`,
    `scrollEnabled=${measures.scrollEnabled ?? "unset"}`,
    `minHeight=${measures.minHeight ?? "none"}`,
    `maxHeight=${measures.maxHeight ?? "none"}`,
    `explicitHeight=${measures.explicitHeight ?? "none"}`,
    `keyboardVisible=${measures.keyboardVisible}`,
    "expanded=false",
  ].join("\n");
}
