import type { Theme } from "./theme/theme";

// `Pressable` draws these three looks without a redraw through its `feedback` property. The functions
// are for controls that compute their look from the pressed flag.

export const PRESSED_OPACITY = 0.78;
export const PRESS_SCALE = 0.97;

/** Clips a pressable surface's content to its shape. */
export const rippleClip = { overflow: "hidden" } as const;

/** One pressed opacity serves all controls, whatever a caller asks for. */
export function pressedOpacity(pressed: boolean, _requested?: number): number {
  return pressed ? PRESSED_OPACITY : 1;
}

export function pressedMorph(pressed: boolean, _requested?: number) {
  return { opacity: pressedOpacity(pressed), transform: [{ scale: pressed ? PRESS_SCALE : 1 }] };
}

export function pressedFill(pressed: boolean, restingColor: string, pressedColor: string): string {
  return pressed ? pressedColor : restingColor;
}

/** The properties of a platform's own press effect: none, since a browser has no ripple. */
export function pressFeedback(
  _theme: Theme,
  _options?: { borderless?: boolean; radius?: number; onAccent?: boolean },
): Record<string, never> {
  return {};
}
