import type { ReactNode } from "react";
import { css } from "../css";
import { modeVariables } from "./themeVariables";
import { useTheme } from "./useTheme";

/**
 * Gives the stylesheets under it the colours of the theme in force, without a box of its own. A portal
 * keeps React's context but not the inherited custom properties, so its content stands in one of these.
 */
export function ThemeScope({ children }: { children: ReactNode }) {
  const theme = useTheme();
  const colorScheme = `only ${theme.mode}`;
  return (
    <div
      style={css(modeVariables(theme), { display: "contents", colorScheme, color: theme.colors.textPrimary })}
    >
      {children}
    </div>
  );
}
