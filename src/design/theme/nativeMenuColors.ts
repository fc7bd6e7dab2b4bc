import type { ThemeMode } from "./theme";

const COLORS = {
  light: {
    background: "#F2F2F7",
    iconBackground: "rgba(120, 120, 128, 0.16)",
    label: "#1C1C1E",
    danger: "#D70015",
  },
  dark: {
    background: "#1C1C1E",
    iconBackground: "rgba(118, 118, 128, 0.32)",
    label: "#FFFFFF",
    danger: "#FF6961",
  },
};

/** The colours of a surface that looks like a menu of the system, not of the theme. */
export const getNativeMenuColors = (mode: ThemeMode) => COLORS[mode];
