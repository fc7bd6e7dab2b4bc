import "../base.css";
import { type ReactNode, useEffect, useInsertionEffect, useLayoutEffect, useMemo, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { followWhoLeads } from "@/platform/input/whoLeads";
import { setRootProperties } from "@/platform/rootStyle";
import { fontScale, setColorScheme, systemColorScheme, textZoom } from "@/platform/window";
import { scriptUsesSystemFont } from "@/strings/language";
import {
  readControlStylePreference,
  readFontPreference,
  readTextSizePreference,
  readThemePreference,
  writeControlStylePreference,
  writeFontPreference,
  writeTextSizePreference,
  writeThemePreference,
} from "@/strings/preferences";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { withAppFont, withTextSize } from "../fonts/adaptTheme";
import { appFontAssets } from "../fonts/appFonts";
import { useFonts } from "../fonts/useFonts";
import { setRestingStatusBarColor } from "./statusBar";
import { themeOfScheme } from "./theme";
import { themeVariables } from "./themeVariables";
import { ThemeContext } from "./useTheme";

/** A preference that is read once. A new value holds for this run even when it can't be stored. */
function usePreference<Value extends string>(read: () => Value, write: (value: Value) => void) {
  const [value, setValue] = useState(read);
  const choose = useLatestCallback((next: Value) => {
    write(next);
    setValue(next);
  });
  return [value, choose] as const;
}

/** Holds the appearance preferences, and gives their theme to the components under it and to all stylesheets. */
export function ThemeProvider({ children }: { children: ReactNode }) {
  const [preference, setPreference] = usePreference(readThemePreference, writeThemePreference);
  const [font, setFont] = usePreference(readFontPreference, writeFontPreference);
  const [textSize, setTextSize] = usePreference(readTextSizePreference, writeTextSizePreference);
  const [controlStyle, setControlStyle] = usePreference(
    readControlStylePreference,
    writeControlStylePreference,
  );
  const mode = useStore(systemColorScheme, (scheme) => (preference === "system" ? scheme : preference));
  const [loaded, error] = useFonts(appFontAssets(font));
  const { tag } = useAppLanguage();

  const effectiveFont = scriptUsesSystemFont(tag) ? "system" : font;
  const ready = effectiveFont === "system" || (loaded && !error);
  // A new theme redraws every screen, so its inputs are spelled out and not left to the compiler.
  const theme = useMemo(
    () => ({
      ...withTextSize(withAppFont(themeOfScheme(mode), effectiveFont, ready), textSize),
      controlStyle,
    }),
    [mode, effectiveFont, ready, textSize, controlStyle],
  );

  // Before any layout effect, because the children measure text in theirs.
  useInsertionEffect(() => setRootProperties(themeVariables(theme)), [theme]);
  const scale = useStore(fontScale);
  const zoom = useStore(textZoom);
  useInsertionEffect(
    () => setRootProperties({ "--font-scale": String(scale), "--text-zoom": String(zoom) }),
    [scale, zoom],
  );

  useLayoutEffect(() => setColorScheme(preference === "system" ? "unspecified" : preference), [preference]);
  useLayoutEffect(() => setRestingStatusBarColor(theme.colors.background), [theme]);
  useEffect(followWhoLeads, []);

  const value = {
    preference,
    setPreference,
    font,
    setFont,
    textSize,
    setTextSize,
    controlStyle,
    setControlStyle,
    theme,
  };
  return <ThemeContext value={value}>{children}</ThemeContext>;
}
