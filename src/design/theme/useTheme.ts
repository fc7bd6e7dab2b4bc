import { createContext, use } from "react";
import { useStore } from "@/lib/useStore";
import { systemColorScheme } from "@/platform/window";
import type { AppFont, ControlStyle, TextSize, ThemePreference } from "@/strings/preferences";
import { type Theme, type ThemeMode, themeOfScheme } from "./theme";

export interface ThemeContextValue {
  preference: ThemePreference;
  setPreference: (preference: ThemePreference) => void;
  /** The font as it is stored, also while the language forces the system font. */
  font: AppFont;
  setFont: (font: AppFont) => void;
  textSize: TextSize;
  setTextSize: (textSize: TextSize) => void;
  controlStyle: ControlStyle;
  setControlStyle: (controlStyle: ControlStyle) => void;
  theme: Theme;
}

export const ThemeContext = createContext<ThemeContextValue | null>(null);

const NO_SCHEME = { subscribe: () => () => {}, getSnapshot: () => null };

/** The theme of the nearest provider; without one, the base theme of the system's colour scheme. */
export function useTheme(): Theme {
  const provided = use(ThemeContext);
  // Under a provider, the hundreds of callers needn't each follow the system.
  const scheme = useStore<ThemeMode | null>(provided ? NO_SCHEME : systemColorScheme);
  return provided?.theme ?? themeOfScheme(scheme);
}

export function useThemeMode(): ThemeMode {
  return useTheme().mode;
}

function useProvided(hookName: string): ThemeContextValue {
  const provided = use(ThemeContext);
  if (!provided) throw new Error(`${hookName} must be used inside <ThemeProvider>`);
  return provided;
}

export function useThemePreference() {
  const { preference, setPreference } = useProvided("useThemePreference");
  return { preference, setPreference };
}

export function useFontPreference() {
  const { font, setFont } = useProvided("useFontPreference");
  return { font, setFont };
}

export function useTextSizePreference() {
  const { textSize, setTextSize } = useProvided("useTextSizePreference");
  return { textSize, setTextSize };
}

export function useControlStylePreference() {
  const { controlStyle, setControlStyle } = useProvided("useControlStylePreference");
  return { controlStyle, setControlStyle };
}
