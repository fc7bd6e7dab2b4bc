import type { StyleFragment } from "@/design/css";
import type { Theme } from "@/design/theme/theme";
import type { TextStyle } from "@/design/theme/tokens";
import type { TextMarkType } from "@/domain";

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
  /** High contrast leaves the colours as they are. */
  forcedColorAdjust?: "none";
};

/** What the headings of level 1, 2 and 3 add to their base. */
const HEADING_STEPS = [4, 2, 0] as const;

export function headingFontSizes({ fontSize }: Pick<TextStyle, "fontSize">): [number, number, number] {
  const [first, second, third] = HEADING_STEPS;
  return [fontSize + first, fontSize + second, fontSize + third];
}

/** The look of a run with these marks. `overlay` lies behind quotes and code, unless a highlight does. */
export function markStyle(
  types: readonly TextMarkType[],
  overlay: string,
  headingBase: Pick<TextStyle, "fontSize" | "lineHeight">,
  highlight?: { fill: string; text: string },
): MarkStyle {
  const heading = (step: number): MarkStyle => ({
    fontSize: headingBase.fontSize + step,
    lineHeight: headingBase.lineHeight + step,
    fontWeight: "bold",
  });
  const looks: Record<TextMarkType, MarkStyle> = {
    bold: { fontWeight: "bold" },
    italic: { fontStyle: "italic" },
    underline: { textDecorationLine: "underline" },
    strike: { textDecorationLine: "line-through" },
    monospace: { fontFamily: "monospace", backgroundColor: overlay },
    highlight: highlight
      ? { backgroundColor: highlight.fill, color: highlight.text, forcedColorAdjust: "none" }
      : {},
    heading: heading(HEADING_STEPS[0]),
    heading2: heading(HEADING_STEPS[1]),
    heading3: heading(HEADING_STEPS[2]),
    quote: { fontStyle: "italic", backgroundColor: overlay },
    codeblock: { fontFamily: "monospace", backgroundColor: overlay },
  };
  // The types come in their own order: of several headings on one run, the largest is written last and wins.
  const written = types.map((type) => looks[type]).reverse();
  const style: MarkStyle = Object.assign({}, ...written, types.includes("highlight") && looks.highlight);
  const lines = types.flatMap((type) => looks[type].textDecorationLine ?? []);
  if (lines.length > 0) style.textDecorationLine = lines.join(" ");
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
