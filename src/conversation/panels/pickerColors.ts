import type { CustomColor } from "@/domain";

export const PICKER_HUES = [0, 25, 45, 60, 100, 150, 185, 215, 255, 285, 320] as const;
export const PICKER_LIGHTNESS = [82, 68, 54, 40, 26] as const;
export const PICKER_GREYS: readonly CustomColor[] = [
  "#ffffff",
  "#d9d9d9",
  "#a6a6a6",
  "#737373",
  "#404040",
  "#000000",
];
const PICKER_SATURATION = 78;

/** The hue in degrees, saturation and lightness in per cent. */
export function hslToHex(hue: number, saturation: number, lightness: number): CustomColor {
  const light = lightness / 100;
  const reach = (saturation / 100) * Math.min(light, 1 - light);
  const channel = (phase: number) => {
    const sector = (phase + hue / 30) % 12;
    const value = light - reach * Math.max(-1, Math.min(sector - 3, 9 - sector, 1));
    return Math.round(value * 255)
      .toString(16)
      .padStart(2, "0");
  };
  return `#${channel(0)}${channel(8)}${channel(4)}`;
}

/** The picker's rows: five of every hue, from light to dark, and one of greys. */
export function pickerGrid(): CustomColor[][] {
  const rows = PICKER_LIGHTNESS.map((lightness) =>
    PICKER_HUES.map((hue) => hslToHex(hue, PICKER_SATURATION, lightness)),
  );
  return [...rows, [...PICKER_GREYS]];
}
