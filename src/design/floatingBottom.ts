export const ANDROID_NAV_FLOAT_GAP = 12;

/** How far above the frame's lower edge a floating control stands. `extra` counts where there is no inset. */
export function floatingBottom(bottomInset: number, extra: number): number {
  return Math.max(bottomInset, extra) + ANDROID_NAV_FLOAT_GAP;
}
