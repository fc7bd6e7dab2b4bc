import { isTextToolsVisible, type TextToolsState } from "./textToolsStore";

export const TEXT_TOOLS_PILL_HEIGHT = 36;
/** Between the tools and the composer, or the keyboard's edge. */
export const TEXT_TOOLS_GAP = 6;

/** The height of the band above the keyboard that holds tools of the given height. */
export function textToolsBand(tuck: number, toolsHeight = TEXT_TOOLS_PILL_HEIGHT): number {
  return toolsHeight + TEXT_TOOLS_GAP + Math.max(0, tuck);
}

/** The height that the tools take above the keyboard now; 0 while they are hidden or stand in the dock. */
export function shownBandHeight(state: TextToolsState, tuck: number): number {
  if (!isTextToolsVisible(state) || state.placement !== "keyboard") return 0;
  return textToolsBand(tuck, state.contextual ? state.toolbarHeight : TEXT_TOOLS_PILL_HEIGHT);
}
