import type { StyleFragment } from "@/design/css";
import type { Theme } from "@/design/theme/theme";
import type { TextStyle } from "@/design/theme/tokens";
import { headingLevel, type TextMarkType } from "@/domain";

/** What a run's marks add to the text around it; `css()` turns it into an element's style. */
export type MarkStyle = {
  fontSize?: number;
  lineHeight?: number;
  fontWeight?: "bold";
  fontStyle?: "italic";
  textDecorationLine?: string;
  fontFamily?: "monospace";
  backgroundColor?: string;
  color?: string;
};

/** What the headings of level 1, 2 and 3 add to their base. */
const HEADING_STEPS = [4, 2, 0] as const;

export function headingFontSizes({ fontSize }: Pick<TextStyle, "fontSize">): [number, number, number] {
  const [first, second, third] = HEADING_STEPS;
  return [fontSize + first, fontSize + second, fontSize + third];
}

interface TypeLook {
  style?: MarkStyle;
  /** Lines of several types add up. */
  line?: "underline" | "line-through";
  /** Whether the overlay lies behind it. */
  overlaid?: true;
}

/** A heading's size comes from its base, a highlight's colours from the theme. */
const LOOKS: Record<TextMarkType, TypeLook> = {
  bold: { style: { fontWeight: "bold" } },
  italic: { style: { fontStyle: "italic" } },
  underline: { line: "underline" },
  strike: { line: "line-through" },
  monospace: { style: { fontFamily: "monospace" }, overlaid: true },
  highlight: {},
  heading: { style: { fontWeight: "bold" } },
  heading2: { style: { fontWeight: "bold" } },
  heading3: { style: { fontWeight: "bold" } },
  quote: { style: { fontStyle: "italic" }, overlaid: true },
  codeblock: { style: { fontFamily: "monospace" }, overlaid: true },
};

/** The look of a run with these marks. `overlay` lies behind quotes and code, unless a highlight does. */
export function markStyle(
  types: readonly TextMarkType[],
  overlay: string,
  headingBase: Pick<TextStyle, "fontSize" | "lineHeight">,
  highlight?: { fill: string; text: string },
): MarkStyle {
  const looks = types.map((type) => LOOKS[type]);
  const style: MarkStyle = Object.assign({}, ...looks.map((look) => look.style));

  // Of several heading marks on one run, the largest heading wins.
  const step = HEADING_STEPS.find((_, index) => types.some((type) => headingLevel(type) === index + 1));
  if (step !== undefined) {
    style.fontSize = headingBase.fontSize + step;
    style.lineHeight = headingBase.lineHeight + step;
  }
  const lines = looks.flatMap((look) => look.line ?? []);
  if (lines.length > 0) style.textDecorationLine = lines.join(" ");
  if (looks.some((look) => look.overlaid)) style.backgroundColor = overlay;
  if (highlight && types.includes("highlight")) {
    style.backgroundColor = highlight.fill;
    style.color = highlight.text;
  }
  return style;
}

/** `markStyle` with a theme's colours and fonts, so that a mark looks alike when written and when read. */
export function themedMarkStyle(
  types: readonly TextMarkType[],
  { colors, type }: Theme,
  highlight = { fill: colors.markerFill, text: colors.markerText },
): StyleFragment {
  const style = markStyle(types, colors.bubbleControlOverlay, type.title, highlight);
  return style.fontFamily ? { ...style, fontFamily: "var(--font-monospace)" } : style;
}
