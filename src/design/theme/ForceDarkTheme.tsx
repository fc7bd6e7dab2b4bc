/*
 * Overrides the theme context for a subtree with the dark mode, colours and shadows, and wraps the
 * children in a ThemeScope. Everything else comes from the surrounding context, including the
 * setters, so a preference chosen inside still changes the outer provider.
 */
import { type ReactNode, use } from "react";
import { ThemeScope } from "./ThemeScope";
import { darkTheme } from "./theme";
import { ThemeContext, type ThemeContextValue } from "./useTheme";

const ignore = () => {};

/**
 * Used where no provider surrounds the caller; its setters do nothing.
 */
const WITHOUT_PROVIDER: ThemeContextValue = {
  preference: "dark",
  setPreference: ignore,
  font: "system",
  setFont: ignore,
  textSize: "medium",
  setTextSize: ignore,
  controlStyle: "glass",
  setControlStyle: ignore,
  theme: darkTheme,
};

/** Dark colours and shadows for its children, whatever the mode; fonts, sizes and preferences stay. */
export function ForceDarkTheme({ children }: { children: ReactNode }) {
  const outer = use(ThemeContext) ?? WITHOUT_PROVIDER;
  const { mode, colors, elevation } = darkTheme;
  return (
    <ThemeContext value={{ ...outer, theme: { ...outer.theme, mode, colors, elevation } }}>
      <ThemeScope>{children}</ThemeScope>
    </ThemeContext>
  );
}
