import { mixOpaque, opaqueColor } from "@/design/theme/color";
import type { ThemeMode } from "@/design/theme/theme";

/** "live" is the newest message of a conversation, "spill" the one joined to it from above. */
export type BubbleEmphasis = "live" | "spill" | "rest";

/** The height of the lit band, measured up from the bubble's bottom edge. */
export const HAZE_HEIGHT = 60;
export const SPILL_HEIGHT = 24;
export const SPILL_SHARE = 0.25;
/** How far a live bubble's colour has moved toward the tone at its bottom edge. */
export const HAZE_STRENGTH = { light: 0.53, dark: 0.37 } as const;

const rounded = (value: number, decimals: number) => Math.round(value * 10 ** decimals) / 10 ** decimals;

/** The light across the band, from its top (in percent): none in the first fifth, then a smooth rise. */
export const HAZE_STOPS = Array.from({ length: 17 }, (_, index) => {
  const at = rounded((index / 16) * 100, 1);
  const rise = Math.max(0, (at - 20) / 80);
  return { at, share: rounded(rise * rise * (3 - 2 * rise), 3) };
});

export function lightProfile(emphasis: BubbleEmphasis, mode: ThemeMode) {
  if (emphasis === "live") return { height: HAZE_HEIGHT, strength: HAZE_STRENGTH[mode] };
  if (emphasis === "spill") return { height: SPILL_HEIGHT, strength: HAZE_STRENGTH[mode] * SPILL_SHARE };
  return null;
}

/** The light as a background, at full strength `offset` above the bottom of whatever it paints. */
export function hazeBackgroundImage(
  color: string,
  tone: string,
  strength: number,
  offset = 0,
  height = HAZE_HEIGHT,
): string {
  const lit = (share: number) => mixOpaque(color, tone, strength * share);
  const stops = HAZE_STOPS.map(
    ({ at, share }) => `${lit(share)} ${rounded(((100 - at) / 100) * height + offset, 1)}px`,
  ).reverse();
  const entries = [`${lit(1)} 0px`, ...stops, `${opaqueColor(color)} ${height + offset}px`];
  return `linear-gradient(to top, ${entries.join(", ")})`;
}
