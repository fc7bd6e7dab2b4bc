import { createContext, useContext } from "react";
import { useTheme } from "../theme/useTheme";

/** What a surrounding sheet asks a pane to keep clear. */
export interface SheetEdge {
  top: number;
  bottom: number;
}

export const NO_SHEET_EDGE: SheetEdge = { top: 0, bottom: 0 };

export const SheetEdgeContext = createContext(NO_SHEET_EDGE);

export function useSheetEdge(): SheetEdge {
  return useContext(SheetEdgeContext);
}

/** Gives the colour of the surface behind its subtree, as `value`. */
export const BackdropColorProvider = createContext<string | undefined>(undefined);

/** The colour of the surface behind the caller; the theme's background unless a sheet gave another. */
export function useBackdropColor(): string {
  const { background } = useTheme().colors;
  return useContext(BackdropColorProvider) ?? background;
}
