const LIGHT_INK = "#FFFFFF";
const DARK_INK = "#111111";

/** What is drawn or written on a picture becomes part of it, so these follow no theme. */
export const DRAWING_COLORS = [
  LIGHT_INK,
  DARK_INK,
  "#E5352B",
  "#FF9F0A",
  "#FFD60A",
  "#34C759",
  "#0A84FF",
  "#BF5AF2",
] as const;

/** The colour of text that stands on this one. */
export function inkOn(color: string): string {
  const [red = 0, green = 0, blue = 0] = (color.match(/\w\w/g) ?? []).map((pair) =>
    Number.parseInt(pair, 16),
  );
  return (0.2126 * red + 0.7152 * green + 0.0722 * blue) / 255 > 0.55 ? DARK_INK : LIGHT_INK;
}
