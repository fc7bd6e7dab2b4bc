import { hairlineWidth } from "@/platform/rootStyle";

export const palette = {
  ink: "#111111",
  paper: "#F7F2E8",
  white: "#FFFFFF",
  interfaceRed: "#D6281E",
} as const;

export interface TextStyle {
  readonly fontSize: number;
  readonly lineHeight: number;
  /** Absent under an asset font, whose family name carries the weight. */
  readonly fontWeight?: "400" | "600";
  readonly fontFamily?: string;
}

const regular = (fontSize: number, lineHeight: number): TextStyle => ({
  fontSize,
  lineHeight,
  fontWeight: "400",
});
const strong = (fontSize: number, lineHeight: number): TextStyle => ({
  fontSize,
  lineHeight,
  fontWeight: "600",
});

/** The base text styles. The chosen font and text size reach only the `type` of the provider's theme. */
export const typography = {
  largeTitle: strong(34, 41),
  title: strong(20, 25),
  headline: strong(17, 22),
  body: regular(17, 22),
  callout: regular(15, 20),
  calloutStrong: strong(15, 20),
  excerpt: regular(14, 19),
  footnote: regular(13, 18),
  footnoteStrong: strong(13, 18),
  label: strong(12, 16),
  caption: regular(11, 13),
  emojiOne: regular(64, 78),
  emojiTwo: regular(50, 62),
  emojiThree: regular(40, 50),
} as const;

export type TextStyleName = keyof typeof typography;

/** The largest factor by which the system's font scale may enlarge text of these styles. */
export const typeScale = { label: 2, caption: 2 } as const;

export const spacing = { xxs: 2, xs: 4, sm: 8, md: 12, lg: 16, xl: 24 } as const;

export const size = {
  touchMin: 44,
  touchTarget: 48,
  composerAction: 38,
  rowMin: 52,
  headerMin: 48,
  icon: { sm: 14, md: 20, lg: 24 },
  bubbleMaxWidth: "84%",
  continueMinWidth: 180,
} as const;

export const radius = { sm: 8, md: 12, lg: 18, bubble: 18, control: 22, sheet: 24, full: 999 } as const;

export const stroke = { hairline: hairlineWidth(), branch: 1.5, focusRing: 2 } as const;

export const opacity = { pressed: 0.72, disabled: 0.5 } as const;

export const motion = { instant: 0, fast: 120, moderate: 280 } as const;
